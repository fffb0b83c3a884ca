import { appLogFatal } from '../../common/logger';
import type { HomeTabModel } from '../../data/home-config';
import { fixedTexts } from '../../l10n/fixed-texts';
import { texts } from '../../l10n/texts';
import { aiProfileCreateRoute, appRouter, goHome } from '../../navigation/routes';
import { NotStoredError } from '../../net/errors';
import { track } from '../../tracking/events';
import { showBottomSheet, showLoadingDialog } from '../../ui/dialogs';
import { showToast } from '../../ui/toasts';
import { templatesFor } from './batch';
import { ProfileSheet } from './ProfileSheet';
import { portraitBatches } from './portrait-batches';
import { aiProfiles, knownProfiles } from './profiles';

/** Has a set drawn, of a person whom the user chooses or shows to the backend first. */
export async function startSet(set: HomeTabModel): Promise<void> {
  track('NU_aiphoto_showset_click');
  const profiles = aiProfiles.peek();
  if (profiles.kind !== 'loaded' || profiles.value.length) {
    await showBottomSheet(() => <ProfileSheet onStart={(id) => void drawSet(set, id)} />);
    return;
  }
  const id = await appRouter.push(aiProfileCreateRoute);
  if (id !== undefined) await drawSet(set, id);
}

async function drawSet({ tabId, localTabName, name, models }: HomeTabModel, profileId: string): Promise<void> {
  const cancel = new AbortController();
  const closeOverlay = showLoadingDialog({ onClosed: () => cancel.abort() });
  try {
    if (!models.length) throw new Error('Supported model ids not found');
    const profile = knownProfiles().find(({ id }) => id === profileId);
    if (!profile) throw new Error('There is no such profile.');
    const order = {
      groupId: tabId,
      groupName: localTabName ?? name,
      profileCoverUrl: profile.coverUrl,
      profileIds: [profileId],
      modelIds: templatesFor(profile.gender, models).map(({ id }) => id),
      createdAt: Date.now(),
    };
    await portraitBatches.start(order, cancel.signal);
    goHome();
  } catch (error) {
    if (cancel.signal.aborted) return;
    appLogFatal('A portrait batch was not started', error);
    if (error instanceof NotStoredError) showToast(texts.value.noRoomOnDevice, 3000);
    else showToast(fixedTexts.portraitsNotStarted);
  } finally {
    closeOverlay();
  }
}
