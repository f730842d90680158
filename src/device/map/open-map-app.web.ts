/** A browser does not tell which apps there are: it always shows the web page. */
export const openMapApp = async (_address: string) => false
