/**
 * A trial that is sold through an ad of the home only: alone, and to each family once. No list of
 * services offers it.
 */
export const isFirstTrial = ({ name }: { name: string }) => name === '首次体验上门助浴'
