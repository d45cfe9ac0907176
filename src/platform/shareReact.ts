import React from 'react'

// React is not an ES module, so each module with `import * as React` would get its own copy, with a getter for each of its functions.
Object.assign(React, {__esModule: true, default: React})
