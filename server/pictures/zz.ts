export * from './looks/open-air.ts';
export * from './looks/worlds.ts';
export * from './looks/lamplight.ts';
export * from './looks/film.ts';
