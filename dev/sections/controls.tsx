/*
 * Puts the interactive controls on one page and ties them together through shared state, so that
 * using one visibly moves others. One index drives the toggles, the page dots and the tab strips,
 * one value drives both sliders, and one flag drives the switches and the expanding row. The
 * progress rings and the shaking button stand apart from that state.
 */
import { useState } from 'react';
import { useTexts } from '../../src/l10n/texts';
import { ExpandingRow } from '../../src/ui/ExpandingRow';
import { shake } from '../../src/ui/motion';
import { PageDots } from '../../src/ui/PageDots';
import { ProgressRing } from '../../src/ui/ProgressRing';
import { SegmentedToggle } from '../../src/ui/SegmentedToggle';
import { Switch } from '../../src/ui/Switch';
import surfaces from '../../src/ui/surfaces.module.css';
import { TabStrip } from '../../src/ui/TabStrip';
import { ValueSlider } from '../../src/ui/ValueSlider';
import { State } from '../State';

/**
 * Each mark gets a tab strip of its own; all of them show the same chosen tab.
 */
const marks = ['short', 'full', 'pill', 'dash'] as const;

/**
 * The index is also the `key` of `PageDots`, so a new choice mounts the dots afresh instead of
 * updating them, and whatever they had counted of their 4000 ms is dropped.
 */
export default function Controls() {
  const texts = useTexts();
  // Runs from 0 to 3, since the strips have four tabs. Smaller controls take the remainder by
  // their own size: with 3 chosen, the toggle of two selects 1 and the toggle of three selects 0.
  const [chosen, choose] = useState(0);
  // The second slider shows `100 - value` and turns its input back in the same way: moved to 70,
  // it stores 30, and the first slider goes to 30. This mirroring supposes a range from 0 to 100.
  const [value, setValue] = useState(40);
  const [isOn, turn] = useState(true);
  return (
    <>
      <State name="SegmentedToggle, two">
        <SegmentedToggle
          name={texts.selectMode}
          labels={[texts.generalMode, texts.advancedMode]}
          selected={chosen % 2}
          onChange={choose}
        />
      </State>
      <State name="SegmentedToggle, three">
        <SegmentedToggle
          name={texts.selectMode}
          labels={[texts.controlMode, texts.balancedMode, texts.freeMode]}
          selected={chosen % 3}
          onChange={choose}
        />
      </State>
      <State name="ValueSlider">
        <ValueSlider name={texts.imaginationValue} value={value} onChange={setValue} />
        <ValueSlider
          name={texts.imaginationValue}
          value={100 - value}
          trackHeight={22}
          onChange={(next) => setValue(100 - next)}
        />
      </State>
      <State name="PageDots">
        <PageDots key={chosen} count={4} current={chosen % 4} duration={4000} />
      </State>
      <State name="Switch">
        <Switch name={texts.hdMode} on={isOn} onChange={turn} />{' '}
        <Switch name={texts.hdMode} on={!isOn} onChange={turn} />
      </State>
      {marks.map((mark) => (
        <State key={mark} name={`TabStrip, ${mark}`}>
          <TabStrip
            mark={mark}
            tabs={[texts.recent, texts.album, texts.photoLibrary, texts.recommendedForYou]}
            selected={chosen}
            onSelect={choose}
          />
        </State>
      ))}
      <State name="ExpandingRow, a dot for news; a tap that shakes">
        <div style={{ display: 'flex', flexWrap: 'wrap', justifyContent: 'space-between', gap: 8 }}>
          <ExpandingRow isOpen={isOn} more={<span style={{ paddingInline: 8 }}>{texts.tryNow}</span>}>
            <button onClick={() => turn(!isOn)}>{texts.moreStyles}</button>
          </ExpandingRow>
          <div style={{ display: 'grid', justifyItems: 'center' }}>
            {texts.recent}
            <span className={surfaces.newDot} />
          </div>
          <button onClick={({ currentTarget }) => void shake(currentTarget)}>{texts.save}</button>
        </div>
      </State>
      <State name="ProgressRing at 0, 25, 60 and 100 %">
        {[0, 0.25, 0.6, 1].map((progress) => (
          <ProgressRing key={progress} progress={progress} size={80} strokeWidth={6} />
        ))}
      </State>
    </>
  );
}
