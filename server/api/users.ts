import { randomUUID } from 'node:crypto';
import { listOf, oneOf, record, required, text } from '../../src/common/record.ts';
import type { Call, Endpoint } from '../call.ts';
import { ApiFailure } from '../http.ts';

const listProfiles = ({ trial, origin }: Call) =>
  trial.profiles.map(({ id, gender, faceKey }) => ({
    profile_id: id,
    gender,
    cover_url: `${origin}/media/uploads/${faceKey}`,
  }));

const newProfile = record({
  gender: required('gender', oneOf('male', 'female')),
  faceKeys: required('face_image_keys', listOf(text)),
});

function addProfile({ trial, body }: Call): string {
  const { gender, faceKeys } = newProfile.read(body);
  const [faceKey] = faceKeys;
  if (!faceKey) throw new ApiFailure(400, 'face_image_keys: at least one picture expected');
  const id = randomUUID();
  trial.profiles.unshift({ id, gender, faceKey });
  return id;
}

function removeProfile({ trial, params: [id] }: Call): void {
  trial.profiles = trial.profiles.filter((profile) => profile.id !== id);
}

/** What the app reports is in the log of its requests; nobody else reads it. */
const noted = () => null;

export const users: Record<string, Endpoint> = {
  'GET /users/ai_profiles': listProfiles,
  'POST /users/ai_profiles': addProfile,
  'DELETE /users/ai_profiles/*': removeProfile,
  'POST /report_info': noted,
  'POST /users/request_feedback': noted,
};
