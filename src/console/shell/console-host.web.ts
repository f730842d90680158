/** Whether the console has the address to itself. The web server marks the pages then. */
export const isAdminHostname = () =>
  document.querySelector('meta[name="app-host"]')?.getAttribute('content') === 'console'
