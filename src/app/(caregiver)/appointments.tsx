export { CgAppointmentsScreen as default } from '@/caregiver/work/work-screens'
