// Stands in browsers for what left-out-list.js leaves out of libraries: should a screen use it
// after all, it says so.
const LEFT_OUT = {
  __esModule: true,
  // The router wraps the app in this one.
  HelmetProvider: ({ children }) => children,
  // The router sets switches of the phones' screens, then draws without them.
  featureFlags: { experiment: {} },
  screensEnabled: () => false,
  // Colours stay as the browser writes them.
  parse: () => undefined,
}

module.exports = new Proxy(LEFT_OUT, {
  get: (known, name) =>
    known[name] ??
    (() => {
      throw new Error(
        `${String(name)} is left out of browser builds: see scripts/left-out-list.js.`,
      )
    }),
})
