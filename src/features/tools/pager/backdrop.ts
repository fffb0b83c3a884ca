import { useEffect, useState } from 'react';
import { appLogWarning } from '../../../common/logger';
import { blurredFile } from '../../../media/blurred-picture';
import type { Path } from '../../../platform/files';

/** Gives the address of a blurred copy of a photo, which many places can show at the price of one. */
export function useBackdrop(photo: Path | undefined): string | undefined {
  const [address, setAddress] = useState<string>();
  useEffect(() => {
    if (photo === undefined) return;
    let isGone = false;
    let made: string | undefined;
    async function make(source: Path): Promise<void> {
      const file = await blurredFile(source, { scale: 0.2, strength: 12, gray: 200 });
      if (isGone) return;
      made = URL.createObjectURL(file);
      setAddress(made);
    }
    make(photo).catch((error) => appLogWarning('A photo was not blurred', error));
    return () => {
      isGone = true;
      if (made) URL.revokeObjectURL(made);
    };
  }, [photo]);
  return address;
}
