import { listOf, text } from '../../common/record';
import type { AttributionData } from '../../platform/attribution';
import { remoteConfigEnvelope } from '../remote-config-record';
import { apiDelete, apiGet, plainText, postJsonWithRetry, unread } from '../request';
import { type AIProfile, aiProfile } from './answers';

export const fetchAiProfiles = (signal?: AbortSignal) =>
  apiGet('/users/ai_profiles', listOf(aiProfile), { attempts: 2, signal });

const newId = (body: string) => text.read(plainText(body));

/** Gives the new profile's id. */
export const createAiProfile = (gender: AIProfile['gender'], faceImageKeys: readonly string[]) =>
  postJsonWithRetry('/users/ai_profiles', newId, { gender, face_image_keys: faceImageKeys });

export const deleteAiProfile = (id: string) => apiDelete(`/users/ai_profiles/${encodeURIComponent(id)}`);

export const submitFeedback = (words: string) =>
  postJsonWithRetry('/users/request_feedback', unread, { request_text: words });

/** The backend wants to see only what is known. */
function known(report: Record<string, unknown>): Record<string, unknown> {
  const isKnown = (value: unknown) => value !== undefined && value !== null && value !== '' && !Number.isNaN(value);
  return Object.fromEntries(Object.entries(report).filter(([, value]) => isKnown(value)));
}

/** Tells the backend by which other ids this installation is known. */
export const postDeviceInfo = (info: Record<string, string | null | undefined>) =>
  postJsonWithRetry('/report_info', unread, known(info));

/** Tells which advertisement led to the installation; the backend answers with the configuration for its users. */
export const postAttribution = (data: AttributionData, adid: string | null) =>
  postJsonWithRetry(
    '/users/report_attribution',
    remoteConfigEnvelope,
    known({
      network: data.network,
      campaign: data.campaign,
      adgroup: data.adgroup,
      creative: data.creative,
      full_attribution_info: known({
        trackerToken: data.trackerToken,
        clickLabel: data.clickLabel,
        adid,
        costType: data.costType,
        costAmount: data.costAmount,
        costCurrency: data.costCurrency,
        fbInstallReferrer: data.fbInstallReferrer,
      }),
    }),
  );
