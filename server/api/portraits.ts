import { randomInt, randomUUID } from 'node:crypto';
import { join } from 'node:path';
import { int, listOf, oneOf, record, required, text } from '../../src/common/record.ts';
import type { Call, Endpoint } from '../call.ts';
import { demoPeople } from '../content/portrait-sets.ts';
import type { Trial } from '../control.ts';
import { ApiFailure } from '../http.ts';
import type { StoredPicture } from '../pictures/drawing.ts';
import { PortraitSet } from '../pictures/portraits/portrait-set.ts';
import { portraitTemplates } from '../pictures/portraits/sets.ts';
import { keepRecord, readRecord } from '../records.ts';
import { mediaFolder, portraitsFolder } from '../storage.ts';
import { PictureJob } from './picture-job.ts';
import { uploadedFile, uploadedPicture } from './uploads.ts';

/** Somebody whom the backend knows from selfies. */
interface Person {
  id: string;
  gender: string;
  /** Paths below "/media/". */
  selfies: string[];
}

const keep = async (name: string, value: unknown) => keepRecord(join(await portraitsFolder(), name), value);
const kept = async <T>(name: string) => readRecord<T>(join(await portraitsFolder(), name));

const listName = ({ name }: Trial) => `people-${encodeURIComponent(name)}.json`;
const peopleOf = async (trial: Trial) => (await kept<Person[]>(listName(trial))) ?? [];

/** Changes follow one another, so that none is lost. */
let lastChange: Promise<void> = Promise.resolve();
function changePeople(trial: Trial, change: (people: Person[]) => Person[]): Promise<void> {
  const done = lastChange.then(async () => keep(listName(trial), change(await peopleOf(trial))));
  lastChange = done.catch(() => undefined);
  return done;
}

async function listProfiles({ trial, origin }: Call) {
  const shown = ({ id, gender, selfies }: Person, isDemo: boolean) => ({
    profile_id: id,
    gender,
    cover_url: `${origin}/media/${selfies[0]}`,
    is_demo: isDemo,
  });
  const own = (await peopleOf(trial)).map((person) => shown(person, false));
  return [...own, ...demoPeople.map((person) => shown(person, true))];
}

const newProfile = record({
  gender: required('gender', oneOf('male', 'female')),
  faceKeys: required('face_image_keys', listOf(text)),
});

async function addProfile({ trial, body }: Call): Promise<string> {
  const { gender, faceKeys } = newProfile.read(body);
  if (!faceKeys.length) throw new ApiFailure(400, 'face_image_keys: at least one picture expected');
  for (const key of faceKeys) await uploadedFile(key);
  const person = { id: randomUUID(), gender, selfies: faceKeys.map((key) => `uploads/${key}`) };
  await changePeople(trial, (people) => [person, ...people]);
  return person.id;
}

const removeProfile = ({ trial, params: [id] }: Call): Promise<void> =>
  changePeople(trial, (people) => people.filter((person) => person.id !== id));

/** What is kept of a set. Whoever deletes a person meanwhile still gets it. */
interface SetOrder {
  selfies: string[];
  templates: number[];
  seed: number;
}

const uploads = 'uploads/';
const stored = (path: string): StoredPicture =>
  path.startsWith(uploads)
    ? uploadedPicture(path.slice(uploads.length))
    : { path, file: async () => join(mediaFolder, path) };

const setOf = (id: string, { selfies, ...order }: SetOrder) =>
  new PortraitSet(id, { ...order, selfies: selfies.map(stored) });

/** A set on its way. */
class Batch extends PictureJob {
  constructor(
    trial: Trial,
    private readonly set: PortraitSet,
  ) {
    super(trial, '', set, set.plan.templates.length, set.id);
  }

  answer(origin: string) {
    const state = this.state();
    const { selfies, templates } = this.set.plan;
    const played = state.draw_status === 'SUCCEED' ? templates.map((_, at) => selfies[at % selfies.length]) : [];
    const pictures = this.isPlayed ? played : this.set.pictures;
    return {
      draw_request_id: this.id,
      draw_num: this.count,
      generated_image_addresses: pictures.map((picture) => `${origin}/media/${picture?.path}`),
      ...state,
    };
  }
}

const setRequest = record({
  people: required('profile_ids', listOf(text)),
  templates: required('model_ids', listOf(int)),
});

async function startSet({ trial, body }: Call) {
  const { people, templates } = setRequest.read(body);
  const person = [...(await peopleOf(trial)), ...demoPeople].find(({ id }) => id === people[0]);
  if (!person) throw new ApiFailure(404, 'There is no such profile.');
  const unknown = templates.find((id) => !portraitTemplates.some((template) => template.id === id));
  if (unknown !== undefined) throw new ApiFailure(400, `model_ids: ${unknown} is no template for portraits`);
  if (!templates.length) throw new ApiFailure(400, 'model_ids: at least one template expected');
  const id = randomUUID();
  const order: SetOrder = { selfies: person.selfies, templates, seed: randomInt(2 ** 31) };
  await keep(`${id}.json`, order);
  return new Batch(trial, setOf(id, order)).firstAnswer(templates.length * 8);
}

/** A set from before a restart goes on when somebody asks for it. */
async function findSet(trial: Trial, id: string): Promise<Batch> {
  if (!trial.jobs.has(id) && /^[0-9a-f-]{36}$/.test(id)) {
    const order = await kept<SetOrder>(`${id}.json`);
    const set = order && setOf(id, order);
    await set?.recall();
    // Somebody else may have asked meanwhile.
    if (set && !trial.jobs.has(id)) new Batch(trial, set);
  }
  const batch = trial.jobs.get(id);
  if (batch instanceof Batch) return batch;
  throw new ApiFailure(404, 'There is no such set of portraits.', 40006);
}

const tellProgress = async ({ trial, query, origin }: Call) =>
  (await findSet(trial, query.get('draw_request_id') ?? '')).answer(origin);

export const portraits: Record<string, Endpoint> = {
  'GET /users/ai_profiles': listProfiles,
  'POST /users/ai_profiles': addProfile,
  'DELETE /users/ai_profiles/*': removeProfile,
  'POST /ai-photo': startSet,
  'GET /ai-photo/process': tellProgress,
};
