import { type ComponentType, useState } from 'react';
import { useValue } from '../../../../common/signals';
import type { ResultPageState, ResultSheet } from '../../result/page-state';
import { DrawSettingsSheet } from './DrawSettingsSheet';
import { EditSheet } from './EditSheet';
import { HighResolutionSheet } from './HighResolutionSheet';
import { LiveSheet } from './LiveSheet';
import type { SheetProps } from './sheet';

const sheets: Record<Exclude<ResultSheet, 'styles'>, ComponentType<SheetProps>> = {
  settings: DrawSettingsSheet,
  edit: EditSheet,
  hd: HighResolutionSheet,
  live: LiveSheet,
};

/** The sheet that `page.sheet` names. It stays until it has gone below the edge. */
export function ResultSheets({ page }: { page: ResultPageState }) {
  const wanted = useValue(page.sheet);
  const [shown, setShown] = useState<keyof typeof sheets>();
  if (wanted && wanted !== 'styles' && wanted !== shown) setShown(wanted);
  const Sheet = shown && sheets[shown];
  return Sheet && <Sheet key={shown} page={page} onClosed={() => setShown(undefined)} />;
}
