export { CaregiverLayout as default } from '@/caregiver/work/shell/caregiver-layout'
