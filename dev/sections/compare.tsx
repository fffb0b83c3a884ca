/*
 * Shows four `CompareView` cards in two columns, with different timing, fit and effects. The
 * pictures come from the covers on the page's own origin, and the last card asks for one named
 * `absent`, to show a pair of which one half is missing.
 */
import { CompareView } from '../../src/media/compare/CompareView';
import { PlaceholderShimmer } from '../../src/ui/PlaceholderShimmer';
import { State } from '../State';

const cover = (name: string) => `${location.origin}/media/covers/${name}.webp`;
const card = { height: 250, borderRadius: 12, overflow: 'hidden' };
/**
 * Shared by the first and the last card, so they move alike and can be compared. It is spread
 * after the other props and would win over one of the same name.
 */
const home = {
  zoom: 1.1,
  sweeps: 6,
  period: 2000,
  loading: <PlaceholderShimmer />,
  placeholder: <PlaceholderShimmer />,
};

export default function Compare() {
  return (
    <State name="CompareView: a card of home, a promotion, a result, a picture missing">
      <div style={{ display: 'grid', gridTemplateColumns: '1fr 1fr', gap: 8 }}>
        <div style={card}>
          <CompareView
            first={cover('neon-rain-before')}
            second={cover('neon-rain')}
            title={cover('retro-wave-logo')}
            {...home}
          />
        </div>
        <div style={card}>
          <CompareView first={cover('golden-hour-before')} second={cover('golden-hour')} period={1500} shines />
        </div>
        <div style={{ ...card, background: 'var(--panel)' }}>
          <CompareView first={cover('golden-hour-before')} second={cover('golden-hour')} fit="contain" sweeps={1000} />
        </div>
        <div style={card}>
          <CompareView first={cover('absent')} second={cover('neon-rain')} {...home} />
        </div>
      </div>
    </State>
  );
}
