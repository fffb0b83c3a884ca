import { appLogWarning } from '../../../common/logger';
import { int, optional, record, required, text } from '../../../common/record';
import { computed, effect, signal } from '../../../common/signals';
import type { Path } from '../../../platform/files';
import { tabMemory } from '../../../platform/tab-memory';
import { ClipSending } from '../sending';

export const clipLengths = [4, 8] as const;
export type ClipLength = (typeof clipLengths)[number];

/** What the user wants to see, as far as it has got. */
export class ClipDraft {
  readonly prompt = signal('');
  readonly picture = signal<Path | undefined>(undefined);
  /** In seconds. */
  readonly length = signal<ClipLength>(4);
  /** A sentence or a picture will do. */
  readonly isReady = computed(() => this.prompt.value.trim() !== '' || this.picture.value !== undefined);
  readonly sending = new ClipSending();

  constructor(prompt = '', picture?: Path) {
    this.prompt.value = prompt;
    this.picture.value = picture;
  }

  clear(): void {
    this.prompt.value = '';
    this.picture.value = undefined;
    this.length.value = 4;
  }
}

/** Outlives the page and a reload, so that whoever leaves it finds everything again; cleared when the clip is being made. */
export const unsentDraft = new ClipDraft();

const kept = record({
  prompt: required('prompt', text),
  picture: optional('picture', text),
  length: required('length', int),
});
const key = 'unsent-clip';
const before = tabMemory.get(key);
if (before) {
  try {
    const { prompt, picture, length } = kept.read(JSON.parse(before));
    unsentDraft.prompt.value = prompt;
    unsentDraft.picture.value = picture;
    unsentDraft.length.value = clipLengths.find((known) => known === length) ?? 4;
  } catch (error) {
    appLogWarning('An unsent clip is lost', error);
  }
}
effect(() => {
  const { prompt, picture, length } = unsentDraft;
  tabMemory.set(key, JSON.stringify({ prompt: prompt.value, picture: picture.value, length: length.value }));
});
