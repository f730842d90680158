export const STACK_OPTIONS = {
  headerShown: false,
  animation: 'slide_from_right',
  gestureEnabled: true,
  gestureDirection: 'horizontal',
  // An iPhone's app as a whole may turn, for the sake of films.
  orientation: 'portrait_up',
} as const
