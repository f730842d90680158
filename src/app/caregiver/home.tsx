export { CaregiverHomeRedirect as default } from '@/caregiver/work/shell/caregiver-redirects'
