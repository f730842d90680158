import { Redirect } from 'expo-router'

export const CaregiverMeTabRedirect = () => <Redirect href="/caregiver/profile" />

export const CaregiverHomeRedirect = () => <Redirect href="/hall" />
