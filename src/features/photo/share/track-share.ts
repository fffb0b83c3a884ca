import { ModelType } from '../../../data/codes';
import type { DrawModel } from '../../../data/draw-model';
import { featureAreaOf } from '../../../data/feature-area';
import type { ShareApp } from '../../../platform/share';
import { track } from '../../../tracking/events';
import { trackAttributionEvent } from '../../../tracking/milestones';
import { brushModeOf } from '../result/track-draw';
import type { SharePageState } from './share-state';
import type { ShareTarget } from './views';

/** The page opens from a picture. */
export function trackSharePage({ id, modelType }: DrawModel): void {
  track('AInewuser_sharepage', { location: 2 });
  track('AIDAUuser_sharepage', { location: 2 });
  track('draw_sharepage', { model_id: id });
  if (modelType === ModelType.diyLab) track('AIDAUuser_Diylab_sharepage', { location: 2 });
}

export function trackClip(model_id: number, what: 'seen' | 'made'): void {
  if (what === 'seen') {
    track('AInewuser_vclick');
    track('AIDAUuser_vclick');
    track('draw_vclick', { model_id });
  } else {
    track('AInewuser_vsuccess');
    track('AIDAUuser_vsuccess');
    track('draw_vsuccess', { model_id });
  }
}

const firstShares = { filter: 'NU_filter_share', ai_photo: 'NU_aiphoto_share', diylab_tab: 'NU_diylab_share' } as const;

/** What the advertisers' side hears of a tap on an app. */
const apps: Record<ShareApp, [name: string, token: string][]> = {
  tiktok: [['share_ttev_life', 'g1y668']],
  instagram: [
    ['share_insev_life', 'rl5q5a'],
    ['share_metaorinsev_life', 'q9m3ff'],
  ],
  facebook: [
    ['share_metaev_life', '21r14q'],
    ['share_metaorinsev_life', 'q9m3ff'],
  ],
  whatsapp: [],
};

/** The user wants to share. */
export function trackShareTap(target: ShareTarget, platform: string, page: SharePageState): void {
  const { template, paint, kind, origin } = page;
  const view = page.view.peek();
  const params = { model_id: template.id };
  if (target === 'copy') return;
  if (view === 'video') {
    track('draw_vshare', { ...params, platform });
    track('AInewuser_vshare', params);
  } else {
    if (view === 'compare') {
      track('AInewuser_cshare');
      track('draw_cshare', params);
    }
    if (paint) track('NU_MagicBrush_share', brushModeOf(paint));
    track(firstShares[origin.drawnFrom ?? 'filter']);
    track('NU_preset_share', { position: featureAreaOf(template) });
    track('r_share_click', { ...params, group_id: origin.groupId, group_index: 0 });
    track('draw_pshare', { ...params, platform });
    track('AInewuser_pshare');
    track('AIDAUuser_ALL_share', params);
    if (kind === 'group') trackAttributionEvent('share_001ev_groupshot_life', 'hdnqjm');
    if (kind === 'diylab' && origin.drawnFrom !== 'ai_photo') track('AIDAUuser_Diylab_share', { platform });
    if (paint) track('magicbrush_share', { model_id: paint.modelId, paintmodel_id: paint.mode });
    trackAttributionEvent('', '03y4je');
  }
  for (const [name, token] of apps[target as ShareApp] ?? []) trackAttributionEvent(name, token);
}

/** Another app has got it. */
export function trackShared(platform: string, { template, view }: SharePageState): void {
  if (view.peek() !== 'video') track('all_share_success', { model_id: template.id, platform });
}

export function trackSaved({ template, view, kind }: SharePageState): void {
  const params = { model_id: template.id };
  if (view.peek() === 'video') {
    track('draw_vsavesuccess', params);
    track('AInewuser_vsavesuccess');
  } else if (view.peek() === 'compare' && kind === 'diylab') {
    track('AInewuser_csavesuccess');
    track('draw_csavesuccess', params);
  }
}
