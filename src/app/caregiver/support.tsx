import { supportScreen } from '@/support/lazy-screens'

export default supportScreen('CgSupportScreen')
