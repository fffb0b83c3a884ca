import { type Section, showSections } from './show-sections';

// What the app does with photos and videos of the device: /dev/media.html?section=picker&locale=de
// A section is a file in dev/media whose default export is a component.
await showSections(import.meta.glob<Section>('./media/*.tsx'));
