/** The web server marks the pages that it serves under the console's own host name. */
export const isAdminHostname = () =>
  document.querySelector('meta[name="app-host"]')?.getAttribute('content') === 'console'
