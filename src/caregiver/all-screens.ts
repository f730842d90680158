// One script for the caregiver's app. Each area lists its own screens.

export * from './account/screens'
export * from './verify/screens'
export * from './work/screens'
