export { CgAgreementsScreen as default } from '@/auth/agreements/cg-agreements-screen'
