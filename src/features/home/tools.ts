import { TemplateId } from '../../data/codes';
import { aiFiltersRoute, aiVideosRoute, appRouter } from '../../navigation/routes';
import { track } from '../../tracking/events';
import { homeCatalog } from '../catalog';
import { openModelItem } from '../open';

interface HomeTool {
  /** Its name in events. */
  name: 'aiPhoto' | 'aiVideo' | 'chatEdit' | 'enhancer' | 'aiRestoration';
  label: 'aiPhoto' | 'aiVideo' | 'chatEdit' | 'enhancer' | 'restoration';
  icon: string;
  /** Its number in events. */
  index: number;
  /** Gives false when the tool isn't on offer. */
  open(): boolean;
}

function openById(id: number): boolean {
  const template = homeCatalog.templateById(id);
  if (template) openModelItem(template);
  return template !== undefined;
}

export const largeTools: readonly HomeTool[] = [
  {
    name: 'aiPhoto',
    label: 'aiPhoto',
    icon: 'ic_main_photo.webp',
    index: 0,
    open() {
      track('NU_filter_page');
      void appRouter.push(aiFiltersRoute);
      return true;
    },
  },
  {
    name: 'aiVideo',
    label: 'aiVideo',
    icon: 'ic_main_video.webp',
    index: 2,
    open() {
      track('AInewuser_video_page');
      void appRouter.push(aiVideosRoute);
      return true;
    },
  },
];

export const smallTools: readonly HomeTool[] = [
  {
    name: 'chatEdit',
    label: 'chatEdit',
    icon: 'ic_main_edit.png',
    index: 1,
    open: () => openById(TemplateId.chatEdit),
  },
  {
    name: 'enhancer',
    label: 'enhancer',
    icon: 'ic_main_enhancer.png',
    index: 5,
    open: () => openById(TemplateId.enhancer),
  },
  {
    name: 'aiRestoration',
    label: 'restoration',
    icon: 'ic_main_restoration.png',
    index: 6,
    open() {
      if (homeCatalog.templateById(TemplateId.restoration)) track('NU_RE_start');
      return openById(TemplateId.restoration);
    },
  },
];

export function openHomeTool({ name, index, open }: HomeTool): void {
  track('AIDAUuser_tools_click', { tool_type: name });
  if (open()) track('AIDAUuser_miniicons_click', { index });
}
