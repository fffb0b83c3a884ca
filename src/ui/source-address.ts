import { useEffect, useEffectEvent, useState } from 'react';
import { files } from '../platform/files';
import { addressOf, openSource } from '../platform/sources';

/**
 * The address of a picture or clip from anywhere; none until its file is open. Every new attempt opens it again, and so
 * does a file that is written anew.
 */
export function useSourceAddress(source: string, onFailed: () => void, attempt = 0): string | undefined {
  // Whoever has opened the file already gives its address.
  const known = source.startsWith('blob:') ? source : addressOf(source);
  const [opened, setOpened] = useState<string>();
  const fail = useEffectEvent(onFailed);

  // biome-ignore lint/correctness/useExhaustiveDependencies: every attempt opens the file again
  useEffect(() => {
    if (known !== undefined) return;
    let release: (() => void) | undefined;
    let gone = false;
    const open = () =>
      openSource(source).then(
        (file) => {
          if (gone) return file.release();
          release?.();
          release = file.release;
          setOpened(file.url);
        },
        () => gone || fail(),
      );
    void open();
    const stopWatching = files.onWritten(source, open);
    return () => {
      gone = true;
      stopWatching();
      release?.();
    };
  }, [source, known, attempt]);

  return known ?? opened;
}
