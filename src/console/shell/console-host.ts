/** A phone has no host name: the console never has the app to itself there. */
export const isAdminHostname = () => false
