export { calls } from './calls'
export { phones } from './phones'
export { playCallee, privacyLine, setPrivacyLine } from './privacy-calls'
export { tickets } from './tickets'
