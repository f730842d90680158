/** Gives false: a browser does not tell which apps there are, and always shows the web page. */
export const openMapApp = async (_address: string) => false
