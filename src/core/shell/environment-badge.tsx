/** The root layout's place for a mark of the environment. No platform shows one. */
export function EnvironmentBadge() {
  return null
}
