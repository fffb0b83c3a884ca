/** Where the backend is: settings of the build. Without them it answers on the app's own address. */
export const apiUrl: string = import.meta.env?.VITE_API_URL ?? '';
export const eventsUrl: string = import.meta.env?.VITE_EVENTS_URL ?? '';
