/**
 * A trial that is sold through an ad of the home only: alone, and to each family once. The app knows
 * it by its name as well.
 */
export const isFirstTrial = ({ name }: { name: string }) => name === '首次体验上门助浴'
