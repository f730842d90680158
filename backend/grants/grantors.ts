/** Who works on headquarters' page of accounts. A city's manager holds these codes too. */
export const GRANTORS = { codes: ['staff.manage', 'staff.grant'], hqOnly: true } as const
