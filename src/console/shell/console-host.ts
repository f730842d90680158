/** Whether the console has the address to itself, which it never has in a phone app. */
export const isAdminHostname = () => false
