import { appLogError } from '../../common/logger';
import { ModelType, photoContentType, TemplateId } from '../../data/codes';
import type { DrawModel } from '../../data/draw-model';
import { texts } from '../../l10n/texts';
import type { PickedPhoto } from '../../media/picker/picked-photo';
import { imagePathArg, type PageArgs, startToolArg } from '../../navigation/page-args';
import type { ResultToolType } from '../../navigation/routes';
import type { Path } from '../../platform/files';
import { pictures } from '../../platform/pictures';
import type { BareEvent } from '../../tracking/catalog';
import { track } from '../../tracking/events';
import { showToast } from '../../ui/toasts';
import { openEditor } from '../tools';
import { pickFor, trackUpload } from './picked';
import type { Target } from './target';

interface ToolEntry {
  tool: ResultToolType;
  /** The template that stands for the tool itself. */
  id: number;
  /** That of templates which stand for one of its options. */
  modelType?: number;
  /** Told when the user comes for it. */
  events: readonly BareEvent[];
}

/** Which templates stand for an editing tool; the first row that fits holds. */
const entries: readonly ToolEntry[] = [
  { tool: 'enhancer', id: TemplateId.enhancer, events: ['NU_EH_start', 'AInewuser_EH_start', 'EH_start'] },
  {
    tool: 'dress-up',
    id: TemplateId.dressUp,
    modelType: ModelType.dressUp,
    events: ['NU_dressup_start', 'AInewuser_dressup_start', 'dressup_start'],
  },
  { tool: 'background', id: TemplateId.background, events: ['NU_BG_start'] },
  { tool: 'chat-edit', id: TemplateId.chatEdit, events: ['NU_chat_start'] },
  { tool: 'chat-edit', id: TemplateId.resultChatEdit, events: ['NU_chat_start'] },
  { tool: 'ai-muscle', id: TemplateId.muscle, modelType: ModelType.muscle, events: ['NU_Muscle_start'] },
  { tool: 'makeup', id: TemplateId.makeup, modelType: ModelType.makeup, events: ['NU_Makeup_start'] },
  { tool: 'ai-hair', id: TemplateId.hair, modelType: ModelType.hair, events: ['NU_Hair_start'] },
  { tool: 'removal', id: TemplateId.removal, events: ['NU_Removal_start'] },
];

const entryOf = ({ id, modelType }: DrawModel) =>
  entries.find((entry) => id === entry.id || modelType === entry.modelType);

/** The tool that a template stands for, if any. */
export const toolOf = (template: DrawModel): ResultToolType | undefined => entryOf(template)?.tool;

/** A tool for the user's photos, or one of its options. */
export const photoTool: Target = {
  isFor: (template) => template.type === photoContentType && entryOf(template) !== undefined,
  open: openTool,
};

/** A picture that comes with the tap. */
async function open(path: Path): Promise<PickedPhoto | undefined> {
  try {
    return { path, ...(await pictures.size(path)) };
  } catch (error) {
    appLogError('A picture could not be opened with a tool', error);
    showToast(texts.value.imageNotFound);
    return undefined;
  }
}

async function openTool(template: DrawModel, args: PageArgs): Promise<void> {
  const { tool, events } = entryOf(template) as ToolEntry;
  const params = { model_id: template.id };
  track('draw_start', params);
  for (const event of events) track(event);
  track('AInewuser_start', params);
  const given = args.get(imagePathArg);
  const photo = given ? await open(given) : (await pickFor(template))?.[0];
  if (!photo) return;
  trackUpload(template, args, false);
  args.setIfAbsent(startToolArg, tool);
  await openEditor(tool, { template, photo, args });
}
