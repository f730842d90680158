export { files } from './files'
