export { prepareWelcome } from './ahead';
export { GuideReviewPage } from './GuideReviewPage';
export { InterestChoicePage } from './InterestChoicePage';
export { PrivacyNoticePage } from './PrivacyNoticePage';
export { WelcomePage } from './WelcomePage';
