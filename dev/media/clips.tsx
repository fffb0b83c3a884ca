import { useEffect, useRef, useState } from 'react';
import { uniqueTime } from '../../src/common/unique-time';
import { temporaryDirectory } from '../../src/data/directories';
import { cutVideo } from '../../src/media/videos/cut';
import { pickAndCheckVideo } from '../../src/media/videos/pick';
import { probeVideo, type VideoMeta } from '../../src/media/videos/probe';
import { openSource } from '../../src/platform/sources';
import { AppButton, GradientButton } from '../../src/ui/buttons';
import { ProgressRing } from '../../src/ui/ProgressRing';
import { showToast } from '../../src/ui/toasts';
import styles from './clips.module.css';

const seconds = (ms: number): string => `${(ms / 1000).toFixed(1)} s`;

function Clip({ name, video }: { name: string; video: VideoMeta }) {
  const player = useRef<HTMLVideoElement>(null);
  useEffect(() => {
    const opening = openSource(video.file).then((source) => {
      if (player.current) player.current.src = source.url;
      return source;
    });
    return () => void opening.then((source) => source.release());
  }, [video.file]);
  const { width, height, fps, duration, hasSound } = video;
  const facts = [`${width} × ${height}`, `${fps} frames a second`, seconds(duration), hasSound ? 'sound' : 'no sound'];
  return (
    <>
      <video ref={player} aria-label={name} controls playsInline muted />
      <p className={styles.facts}>
        {facts.map((fact) => (
          <span key={fact}>{fact}</span>
        ))}
      </p>
    </>
  );
}

interface RangeProps {
  name: string;
  value: number;
  max: number;
  onChange: (value: number) => void;
}

const Range = ({ name, value, max, onChange }: RangeProps) => (
  <label>
    {name}
    <input type="range" max={max} step={100} value={value} onChange={({ target }) => onChange(target.valueAsNumber)} />
    <output>{seconds(value)}</output>
  </label>
);

function Cutter({ video }: { video: VideoMeta }) {
  const [start, setStart] = useState(0);
  const [length, setLength] = useState(Math.min(3000, video.duration));
  const [share, setShare] = useState<number>();
  const [result, setResult] = useState<VideoMeta>();
  const running = useRef(new AbortController());

  async function cut(): Promise<void> {
    running.current = new AbortController();
    const { signal } = running.current;
    const to = `${temporaryDirectory()}/trial_${uniqueTime()}.mp4`;
    setShare(0);
    try {
      await cutVideo({ video, start, length, to }, { signal, onProgress: setShare });
      setResult(await probeVideo(to));
    } catch (error) {
      if (!signal.aborted) showToast(String(error));
    } finally {
      setShare(undefined);
    }
  }

  return (
    <>
      <div className={styles.clip}>
        <Clip name="The clip" video={video} />
        <Range name="From" value={start} max={video.duration - 100} onChange={setStart} />
        <Range name="Length" value={length} max={video.duration - start} onChange={setLength} />
        {share === undefined ? (
          <GradientButton label="Cut" onTap={length > 0 ? cut : undefined} />
        ) : (
          <div className={styles.cutting}>
            <ProgressRing progress={share} size={40} strokeWidth={5} />
            <AppButton label="Cancel" onTap={() => running.current.abort()} style={{ flex: 1 }} />
          </div>
        )}
      </div>
      {result && (
        <div className={styles.clip}>
          <Clip name="The part" video={result} />
        </div>
      )}
    </>
  );
}

export default function Clips() {
  const [video, setVideo] = useState<VideoMeta>();
  return (
    <>
      <AppButton label="Choose a video" onTap={async () => setVideo((await pickAndCheckVideo()) ?? video)} />
      {video && <Cutter key={video.file} video={video} />}
    </>
  );
}
