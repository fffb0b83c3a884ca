export { FavoriteButton } from './FavoriteButton';
export { changePhoto } from './follow-ups/change-photo';
export { redraw } from './follow-ups/redraw';
export { showRedrawGuide } from './guides/RedrawGuide';
export { ResultSheets } from './sheets/ResultSheets';
export { StylePanel } from './styles/StylePanel';
export { isUsualStyle } from './styles/style-tabs';
export { ToolColumn } from './tools/ToolColumn';
