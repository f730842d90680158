// Phones have no history beside the router's, and their back key is `BackHandler`'s.

export const backToEarlierPage = () => false

export const catchBackButton = (_onBack: () => void) => () => {}
