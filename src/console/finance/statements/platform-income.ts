/** Headquarters' share and the franchisees' together. Elsewhere "总部" stands for the first alone. */
export const PLATFORM_INCOME = '平台收入（总部+加盟商）'
