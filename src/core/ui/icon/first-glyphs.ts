export { GLYPHS as FIRST_GLYPHS } from './glyphs'
