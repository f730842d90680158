/** An app on a phone has no history but its own screens. */
export const backToEarlierPage = () => false
