import type { ComponentType } from 'react';
import { fixedTexts } from '../../l10n/fixed-texts';
import type { L } from '../../l10n/texts';
import type { ResultToolType } from '../../navigation/routes';
import { BackgroundPanel } from './background/BackgroundPanel';
import { background } from './background/background';
import { BodyContourPanel } from './body-contour/BodyContourPanel';
import { bodyContour } from './body-contour/body-contour';
import { ChatEditPanel } from './chat-edit/ChatEditPanel';
import { chatEdit } from './chat-edit/chat-edit';
import { FirstWishes } from './chat-edit/FirstWishes';
import { DressUpPanel } from './dress-up/DressUpPanel';
import { dressUp } from './dress-up/dress-up';
import type { EditorSession } from './engine/session';
import type { Tool } from './engine/tool';
import { EnhancerPanel } from './enhancer/EnhancerPanel';
import { enhancer } from './enhancer/enhancer';
import { ExpressionPanel } from './expression/ExpressionPanel';
import { expression } from './expression/expression';
import { FaceChoice } from './faces/FaceChoice';
import { HairPanel } from './hair/HairPanel';
import { hair } from './hair/hair';
import { InpaintPanel } from './inpaint/InpaintPanel';
import { InpaintStage } from './inpaint/InpaintStage';
import { inpaint } from './inpaint/inpaint';
import { MakeupPanel } from './makeup/MakeupPanel';
import { makeup } from './makeup/makeup';
import { MusclePanel } from './muscle/MusclePanel';
import { muscle } from './muscle/muscle';
import { ResultPager } from './pager/ResultPager';
import { RemovalPanel } from './removal/RemovalPanel';
import { RemovalStage } from './removal/RemovalStage';
import { removal } from './removal/removal';

export interface ToolViewProps {
  session: EditorSession;
}

interface ToolRow {
  name: ResultToolType;
  /** Among `assets/images`. */
  icon: string;
  label(texts: L): string;
  /** What it does, and what the user does it with. One that has neither is still to come. */
  open?: {
    tool: Tool;
    Panel: ComponentType<ToolViewProps>;
    /** Stands in the place of the photo that one only looks at. */
    Stage?: ComponentType<ToolViewProps>;
    /** Lies over the photo, as long as there is something to choose or to turn to. */
    Above?: ComponentType<ToolViewProps>;
  };
}

/** All tools, in the order in which the workbench offers them. */
export const toolTable: readonly ToolRow[] = [
  {
    name: 'dress-up',
    icon: 'ic_dress_up.png',
    label: (texts) => texts.dressUp,
    open: { tool: dressUp as Tool, Panel: DressUpPanel },
  },
  {
    name: 'enhancer',
    icon: 'ic_enhancer.png',
    label: (texts) => texts.enhancer,
    open: { tool: enhancer as Tool, Panel: EnhancerPanel },
  },
  {
    name: 'removal',
    icon: 'ic_removal.png',
    label: (texts) => texts.removeObjectsTool,
    open: { tool: removal as Tool, Panel: RemovalPanel, Stage: RemovalStage },
  },
  {
    name: 'chat-edit',
    icon: 'ic_chat_edit.png',
    label: (texts) => texts.chatEdit,
    open: { tool: chatEdit as Tool, Panel: ChatEditPanel, Above: FirstWishes },
  },
  {
    name: 'background',
    icon: 'ic_background.png',
    label: (texts) => texts.background,
    open: { tool: background as Tool, Panel: BackgroundPanel },
  },
  {
    name: 'makeup',
    icon: 'ic_makeup.png',
    label: (texts) => texts.makeup,
    open: { tool: makeup as Tool, Panel: MakeupPanel, Above: FaceChoice },
  },
  {
    name: 'ai-hair',
    icon: 'ic_ai_hair.png',
    label: (texts) => texts.aiHair,
    open: { tool: hair, Panel: HairPanel },
  },
  {
    name: 'ai-muscle',
    icon: 'ic_ai_muscle.png',
    label: (texts) => texts.aiMuscle,
    open: { tool: muscle, Panel: MusclePanel },
  },
  {
    name: 'expression',
    icon: 'ic_expression.png',
    label: (texts) => texts.expression,
    open: { tool: expression as Tool, Panel: ExpressionPanel, Above: FaceChoice },
  },
  {
    name: 'body-contour',
    icon: 'ic_body_contour.png',
    label: () => fixedTexts.bodyContour,
    open: { tool: bodyContour as Tool, Panel: BodyContourPanel, Above: ResultPager },
  },
  {
    name: 'inpaint',
    icon: 'ic_inpaint.png',
    label: (texts) => texts.inpaint,
    open: { tool: inpaint as Tool, Panel: InpaintPanel, Stage: InpaintStage, Above: ResultPager },
  },
];

export const toolRowOf = (name: ResultToolType | undefined): ToolRow | undefined =>
  toolTable.find((row) => row.name === name);
