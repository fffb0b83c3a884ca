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
  tool: Tool;
  /** Among `assets/images`. */
  icon: string;
  label(texts: L): string;
  /** What the user does it with. */
  Panel: ComponentType<ToolViewProps>;
  /** Stands in the place of the photo that one only looks at. */
  Stage?: ComponentType<ToolViewProps>;
  /** Lies over the photo, as long as there is something to choose or to turn to. */
  Above?: ComponentType<ToolViewProps>;
}

/** All tools, in the order in which the workbench offers them. */
export const toolTable: readonly ToolRow[] = [
  {
    icon: 'ic_dress_up.png',
    label: (texts) => texts.dressUp,
    tool: dressUp as Tool,
    Panel: DressUpPanel,
  },
  {
    icon: 'ic_enhancer.png',
    label: (texts) => texts.enhancer,
    tool: enhancer as Tool,
    Panel: EnhancerPanel,
  },
  {
    icon: 'ic_removal.png',
    label: (texts) => texts.removeObjectsTool,
    tool: removal as Tool,
    Panel: RemovalPanel,
    Stage: RemovalStage,
  },
  {
    icon: 'ic_chat_edit.png',
    label: (texts) => texts.chatEdit,
    tool: chatEdit as Tool,
    Panel: ChatEditPanel,
    Above: FirstWishes,
  },
  {
    icon: 'ic_background.png',
    label: (texts) => texts.background,
    tool: background as Tool,
    Panel: BackgroundPanel,
  },
  {
    icon: 'ic_makeup.png',
    label: (texts) => texts.makeup,
    tool: makeup as Tool,
    Panel: MakeupPanel,
    Above: FaceChoice,
  },
  {
    icon: 'ic_ai_hair.png',
    label: (texts) => texts.aiHair,
    tool: hair,
    Panel: HairPanel,
  },
  {
    icon: 'ic_ai_muscle.png',
    label: (texts) => texts.aiMuscle,
    tool: muscle,
    Panel: MusclePanel,
  },
  {
    icon: 'ic_expression.png',
    label: (texts) => texts.expression,
    tool: expression as Tool,
    Panel: ExpressionPanel,
    Above: FaceChoice,
  },
  {
    icon: 'ic_body_contour.png',
    label: () => fixedTexts.bodyContour,
    tool: bodyContour as Tool,
    Panel: BodyContourPanel,
    Above: ResultPager,
  },
  {
    icon: 'ic_inpaint.png',
    label: (texts) => texts.inpaint,
    tool: inpaint as Tool,
    Panel: InpaintPanel,
    Stage: InpaintStage,
    Above: ResultPager,
  },
];

export const toolRowOf = (name: ResultToolType | undefined): ToolRow | undefined =>
  toolTable.find(({ tool }) => tool.name === name);
