/*
 * Lays out the button components in their variants, each under a heading given to `State`. The
 * labels come from `useTexts`, so they change with the texts of the app. The buttons that work
 * share one `tap`, which shows a toast as a sign that the press arrived, and those without an
 * `onTap` are the disabled examples.
 */
import { useTexts } from '../../src/l10n/texts';
import { AppButton, GradientButton, RoundIconButton, SurfaceGradientButton } from '../../src/ui/buttons';
import { CloseIcon, PlusIcon } from '../../src/ui/icons';
import { showIconToast } from '../../src/ui/toasts';
import { State } from '../State';

/**
 * Needs nothing from a render, so it is made once out here and keeps its identity between renders.
 */
const tap = () => showIconToast('Tapped');
/**
 * `as const` keeps the literal names; without it the array would be a `string[]`, too wide for a
 * `kind` that takes certain names.
 */
const kinds = ['primary', 'secondary', 'black', 'gray', 'transparent'] as const;

/**
 * Leaving out `onTap` is how a button gets disabled here; there is no separate flag. Each kind is
 * drawn with and without it, so five kinds give ten buttons.
 */
export default function Buttons() {
  const texts = useTexts();
  return (
    <>
      {kinds.map((kind) => (
        <State key={kind} name={`GradientButton, ${kind}, then disabled`}>
          <GradientButton label={texts.continueAction} kind={kind} onTap={tap} />{' '}
          <GradientButton label={texts.continueAction} kind={kind} />
        </State>
      ))}
      <State name="GradientButton, as wide as the page, with an icon">
        <GradientButton
          label={texts.allowNotifications}
          icon={<PlusIcon size={22} />}
          style={{ width: '100%' }}
          onTap={tap}
        />
      </State>
      <State name="GradientButton, a text too long for one line">
        <GradientButton label={texts.notificationPromptStyles} onTap={tap} />
      </State>
      <State name="AppButton">
        <AppButton label={texts.save} onTap={tap} style={{ background: '#333333' }} />
      </State>
      <State name="AppButton, accent">
        <AppButton accent label={texts.allowAccessToPhotos} onTap={tap} />
      </State>
      <State name="AppButton, disabled">
        <AppButton accent label={texts.allowAccessToPhotos} />
      </State>
      <State name="SurfaceGradientButton">
        <SurfaceGradientButton label={texts.generate} onTap={tap} />
      </State>
      <State name="SurfaceGradientButton, veiled">
        <SurfaceGradientButton label={texts.generate} onTap={tap} veiled />
      </State>
      <State name="SurfaceGradientButton, white, with a sign">
        <SurfaceGradientButton
          label={texts.choosePhoto}
          icon={<PlusIcon size={22} />}
          onTap={tap}
          style={{ background: '#ffffff', color: '#000000' }}
        />
      </State>
      <State name="RoundIconButton">
        <RoundIconButton icon={<CloseIcon size={14} />} name="Close" onTap={tap} size={32} background="var(--panel)" />
      </State>
    </>
  );
}
