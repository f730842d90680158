export { CaregiverMeTabRedirect as default } from '@/caregiver/work/shell/caregiver-redirects'
