import { type Section, showSections } from './show-sections';

// Every canvas, with a photo of one's own: /dev/canvas.html?section=editor
// A section is a file in dev/canvas whose default export is a component.
await showSections(import.meta.glob<Section>('./canvas/*.tsx'));
