import { useState } from 'react';
import { loadedValue } from '../../common/load-state';
import { appLogWarning } from '../../common/logger';
import { useValue } from '../../common/signals';
import { acceptTap } from '../../common/tap';
import { fixedTexts } from '../../l10n/fixed-texts';
import { useTexts } from '../../l10n/texts';
import { aiProfileCreateRoute, appRouter } from '../../navigation/routes';
import type { AIProfile } from '../../net/api/answers';
import { AppImage } from '../../ui/AppImage';
import { GradientButton, RoundIconButton } from '../../ui/buttons';
import { showLoadingDialog } from '../../ui/dialogs';
import { SheetFrame } from '../../ui/frames';
import { CloseIcon } from '../../ui/icons';
import { PlaceholderShimmer } from '../../ui/PlaceholderShimmer';
import { showToast } from '../../ui/toasts';
import styles from './ProfileSheet.module.css';
import { aiProfiles, reloadProfiles, removeProfile } from './profiles';

/** With so many there is no room for one more. */
const mostProfiles = 8;

/** Lets the user choose of whom portraits are drawn. */
export function ProfileSheet({ onStart }: { onStart: (profileId: string) => void }) {
  const texts = useTexts();
  const state = useValue(aiProfiles);
  const profiles = loadedValue(state) ?? [];
  const [wanted, choose] = useState<string>();
  const [isEditing, setEditing] = useState(false);
  const chosen = profiles.find(({ id }) => id === wanted) ?? profiles[0];

  async function add(): Promise<void> {
    if (!acceptTap()) return;
    const id = await appRouter.push(aiProfileCreateRoute);
    if (id !== undefined) choose(id);
  }

  async function remove(profile: AIProfile): Promise<void> {
    if (!acceptTap()) return;
    const next = profiles[profiles.indexOf(profile) + 1];
    const closeOverlay = showLoadingDialog();
    try {
      await removeProfile(profile.id);
      if (profile === chosen) choose(next?.id);
    } catch (error) {
      appLogWarning('A profile was not deleted', error);
      showToast(fixedTexts.profileNotDeleted);
    } finally {
      closeOverlay();
    }
  }

  return (
    <SheetFrame className={styles.sheet}>
      <header>
        <h2>{texts.selectFaceProfiles(1)}</h2>
        {isEditing ? (
          <button className={styles.done} onClick={() => setEditing(false)}>
            {texts.done}
          </button>
        ) : (
          <RoundIconButton
            size={25}
            name={texts.deleteAction}
            icon={<img src="/assets/images/ic_face_list_edit.png" width={25} height={25} alt="" />}
            onTap={() => setEditing(true)}
          />
        )}
      </header>
      {state.kind === 'failed' ? (
        <div className={styles.failed}>
          <p>{texts.failedToLoad}</p>
          <GradientButton label={texts.retry} onTap={reloadProfiles} />
        </div>
      ) : (
        <div className={styles.profiles}>
          {state.kind === 'loading' && [0, 1, 2, 3].map((place) => <PlaceholderShimmer key={place} />)}
          {state.kind === 'loaded' && profiles.length < mostProfiles && (
            <button className={styles.add} aria-label={texts.createFaceProfile} onClick={() => void add()}>
              <img src="/assets/images/ic_plus_gray.png" width={20} height={20} alt="" />
            </button>
          )}
          {profiles.map((profile, place) => (
            <div key={profile.id} className={styles.profile}>
              <button
                aria-label={profile.isDemo ? `${texts.demo} ${place + 1}` : `${texts.myFaces} ${place + 1}`}
                aria-pressed={!isEditing && profile === chosen}
                disabled={isEditing}
                onClick={() => choose(profile.id)}
              >
                <AppImage source={profile.coverUrl} />
                {profile.isDemo && <span>{texts.demo}</span>}
              </button>
              {isEditing && !profile.isDemo && (
                <RoundIconButton
                  className={styles.remove}
                  size={25}
                  name={texts.deleteAction}
                  icon={<CloseIcon size={18} />}
                  onTap={() => void remove(profile)}
                />
              )}
            </div>
          ))}
        </div>
      )}
      <GradientButton
        className={styles.start}
        label={texts.start}
        onTap={chosen && (() => acceptTap() && onStart(chosen.id))}
      />
    </SheetFrame>
  );
}
