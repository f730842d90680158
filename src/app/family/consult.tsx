export { FamilyConsultScreen as default } from '@/family/booking/consult/consult-screen'
