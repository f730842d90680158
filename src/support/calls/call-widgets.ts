// The order screens of both apps show these. Imported by each, they would be part of every
// visitor's first load: they stand behind the one `import()` of this module.
export { DialControl } from './dial-control'
export { CallRecords, PrivacyRecords } from './record-cards'
