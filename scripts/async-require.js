// Every `import()` of the browser builds comes here. The page brings the home without the script
// that all other screens share (public/index.html): what needs that waits for it.
const asyncRequire = require('expo/internal/async-require-module')

function importLater(id, paths, name) {
  const ask = () => asyncRequire(id, paths, name)
  const { bringShared } = globalThis
  if (!bringShared) return ask()
  const hasOwnScript = paths?.[id] !== undefined
  try {
    // The home's own modules are there, and the router wants them at once.
    if (!hasOwnScript) return ask()
  } catch {
    // The module is in the shared script.
  }
  return bringShared().then(ask)
}

module.exports = Object.assign(importLater, asyncRequire)
