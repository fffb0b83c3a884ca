/*
 * Puts texts with markup on show, each group in a `State` whose name says what to look for. Texts
 * from `useTexts` come first, then the fixed English samples, and last a block of links that
 * report what was done to them. The reports go through `tell` into the state `last`, which is
 * printed in the name of that last block.
 */
import { useState } from 'react';
import { useTexts } from '../../src/l10n/texts';
import { openLegalLink } from '../../src/ui/legal-pages';
import type { MarkupEvent } from '../../src/ui/markup/Link';
import { TagText } from '../../src/ui/TagText';
import { State } from '../State';

/**
 * A key is both the name on the page and the React key, and the page keeps the order written here.
 * In the last text the source has two backslashes, of which the string keeps one: `\<b>`.
 */
const samples = {
  'Weights, slant, lines':
    'Plain <b>bold</b> <weight=300>light</weight> <i>slanted</i> <u>underlined</u> <del>struck out</del> <text-decor underline style=wavy color=red>wavy</text-decor>',
  'Colours, sizes, nested':
    '<color=#B02CFF>Violet <b>and bold</b></color> <size=22>large</size> <style color=black background=lime size=12>marked</style> <u>line <text-decor=none>without</text-decor> line</u>',
  'Gradients, in steps and turned':
    '<gradient colors="#DD40FF,#4800FF"><size=28><b>Two colours</b></size></gradient> <gradient colors="red,yellow,lime" stops="0,0.2,1" rotation=90>Three, from top to bottom</gradient>',
  'Signs, gaps, padding':
    'Tap<gap=24 />here <icon=south_west color=yellow /> <icon=south_west size=28 /> <padding="4,16"><color=aqua>room around</color></padding> it',
  'Pictures, one of them missing':
    "A logo <img src='assets/images/ic_flash_logo.webp' height=24 /> in a line, tinted <img src='assets/images/ic_flash_logo.webp' size=24 color=lime />, and <img src='assets/none.png' size=24 />none",
  'Broken tags stay as written':
    'An <b>open tag, a </i>closed one, <color=#12>no colour</color>, <unknown>no such tag</unknown>, \\<b> and <a href="',
};

/**
 * The first two groups hand their link events to `openLegalLink`, as a screen of the app would;
 * the last block alone uses `tell`, so that a tap there opens nothing.
 */
export default function Texts() {
  const texts = useTexts();
  const [last, setLast] = useState('nothing yet');
  // Keeps the latest event, as its kind and the `href` of its tag: for the second link the name
  // ends in that kind and `titled`. The new name draws the block again in the same place of the
  // tree, so React keeps the links and does not build them anew.
  const tell = ({ kind, attributes }: MarkupEvent) => setLast(`${kind} ${attributes.get('href')}`);
  return (
    <>
      <State name="Links, as the app uses them">
        <TagText text={texts.termsAcceptNotice} onMarkupEvent={openLegalLink} style={{ textAlign: 'center' }} />
      </State>
      <State name="Links in a long text">
        <TagText text={texts.faceDataConsent} onMarkupEvent={openLegalLink} style={{ color: '#b6b6c9' }} />
      </State>
      <State name="A gradient in two lines">
        <TagText text={texts.tryMoreStylesAllResults} style={{ fontSize: 22, textAlign: 'center' }} />
      </State>
      <State name="Colours and bold words of the app">
        <TagText text={texts.imaginationToVideosTitle} style={{ color: '#a7a7ac', fontSize: 18 }} />
        <TagText text={texts.onboardingJourneyTitle} style={{ fontSize: 18 }} />
        <TagText text={texts.tapToStartCreating} />
        <TagText text={texts.upscaleHint} />
      </State>
      <State name="Counts of 0, 1, 2 and 5">
        {[0, 1, 2, 5].map((count) => (
          <p key={count}>
            {texts.photoCount(count)} · {texts.photoCountSingleDouble(count)} · {texts.selectFaceProfiles(count)}
          </p>
        ))}
      </State>
      <State name="No more than two lines">
        <TagText text={texts.faceDataConsent} maxLines={2} />
      </State>
      {Object.entries(samples).map(([name, text]) => (
        <State key={name} name={name}>
          <TagText text={text} />
        </State>
      ))}
      <State name={`Links that wrap, stay whole, are held; last heard: ${last}`}>
        <TagText
          onMarkupEvent={tell}
          text="A <a href=plain>plain link whose words go on in the next line</a>, one <a href=titled title='More about it'>with a title</a> and one to <a href=held long-press><u>hold</u></a>."
        />
      </State>
    </>
  );
}
