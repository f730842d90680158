/** What a new store begins with; the first one unless another is asked for. */
export const SCENARIOS = [
  /** A city at work: people of every role. */
  'demo',
  /** The platform's own settings, and nobody yet. */
  'empty',
] as const

export type Scenario = (typeof SCENARIOS)[number]
