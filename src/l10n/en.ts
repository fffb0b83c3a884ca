export const en = {
  localeName: 'en',
  continueAction: 'Continue',
  pressAgainToExit: 'Press again to exit.',
  somethingWentWrong: 'Something went wrong.\nPlease try again later.',
};
