import { phoneWindows } from '../platform/phone-windows';

/** Gives the stand-ins of the platform their views. */
export function handInPhoneWindows(): void {
  phoneWindows.consentForm = async () => (await import('./ConsentForm')).showConsentForm();
  phoneWindows.ad = async (displayed) => (await import('./ads/AdView')).showAdView(displayed);
  phoneWindows.supportDesk = async () => (await import('./SupportDesk')).showSupportDesk();
  phoneWindows.review = async () => (await import('./ReviewPrompt')).showReviewPrompt();
}
