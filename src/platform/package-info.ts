declare const __APP_VERSION__: string;

/** Who the app is, as its build says. */
export const packageInfo = {
  appName: 'Vexa AI',
  packageName: 'app.vexa',
  version: __APP_VERSION__,
  buildNumber: '1',
};
