import { listOf, text } from '../../common/record';
import { apiDelete, apiGet, postJsonWithRetry, unread } from '../request';
import { type AIProfile, aiProfile } from './answers';

export const fetchAiProfiles = (signal?: AbortSignal) =>
  apiGet('/users/ai_profiles', listOf(aiProfile), { attempts: 2, signal });

/** Gives the new profile's id. */
export const createAiProfile = (gender: AIProfile['gender'], faceImageKeys: readonly string[]) =>
  postJsonWithRetry('/users/ai_profiles', text, { gender, face_image_keys: faceImageKeys });

export const deleteAiProfile = (id: string) => apiDelete(`/users/ai_profiles/${encodeURIComponent(id)}`);

export const submitFeedback = (words: string) =>
  postJsonWithRetry('/users/request_feedback', unread, { request_text: words });
