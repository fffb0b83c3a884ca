/** What a build may know of the app's accounts at the services below; their stand-ins need nothing. */
export const buildSetting = (name: string): string => import.meta.env?.[`VITE_${name}`] ?? '';
