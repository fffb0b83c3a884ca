import { Activity, type ReactNode, useState } from 'react';

interface TabStackProps {
  selected: number;
  /** Drawn when they are first chosen; from then on each keeps its state, and sleeps while another one shows. */
  tabs: readonly (() => ReactNode)[];
}

/** One of several views that take turns in the same place. */
export function TabStack({ selected, tabs }: TabStackProps) {
  const [seen, setSeen] = useState([selected]);
  if (!seen.includes(selected)) setSeen([...seen, selected]);
  return tabs.map(
    (draw, index) =>
      seen.includes(index) && (
        // biome-ignore lint/suspicious/noArrayIndexKey: a tab is known by its place
        <Activity key={index} mode={index === selected ? 'visible' : 'hidden'}>
          {draw()}
        </Activity>
      ),
  );
}
