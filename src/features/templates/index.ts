export { type Cover, clipCoverOf, coverOf, stillCoverOf } from './cover';
export { featureAreaLabel, feedCardAspectRatio, usesLabel } from './labels';
export { CoverView, TemplateCoverCard, TemplateLogo } from './TemplateCoverCard';
