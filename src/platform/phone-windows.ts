import type { Consent } from './cloud';

/** What a phone, or a service on it, lays over the app. Each call ends when the user has closed the window. */
interface PhoneWindows {
  /** Undefined when it went away without an answer. */
  consentForm(): Promise<Consent | undefined>;
  /** Gives the stars, from 1 to 5, when the user has chosen any. */
  review(): Promise<number | undefined>;
  /** Tells when it is in sight. */
  ad(displayed: () => void): Promise<void>;
  /** Gives what the user has written there, if anything. */
  supportDesk(): Promise<string | undefined>;
}

/** Empty until `services/` hands its views in: this room has none. */
export const phoneWindows: Partial<PhoneWindows> = {};
