export { redirectSystemPath } from '@/shell/return-links'
