// Builds the gallery of the design system and serves it on http://localhost:8090 (or the port given as argument).
// With a folder as second argument it only builds, into that folder.
