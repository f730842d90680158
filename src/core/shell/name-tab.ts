/** Phones have no tabs to name. */
export const nameTab = (_title: string | undefined) => {}
