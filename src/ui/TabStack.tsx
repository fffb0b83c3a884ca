import { Activity, type ReactNode } from 'react';

interface TabStackProps {
  selected: number;
  /** The first one to show is drawn first, the others when the page rests. Each keeps its state, and sleeps until it shows. */
  tabs: readonly (() => ReactNode)[];
}

/** One of several views that take turns in the same place. */
export function TabStack({ selected, tabs }: TabStackProps) {
  return tabs.map((draw, index) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: a tab is known by its place
    <Activity key={index} mode={index === selected ? 'visible' : 'hidden'}>
      {draw()}
    </Activity>
  ));
}
