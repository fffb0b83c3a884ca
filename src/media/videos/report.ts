import { int, json, listOf, optional, record, text } from '../../common/record';
import type { Track } from './tracks';

const report = record({
  streams: optional(
    'streams',
    listOf(
      record({
        kind: optional('codec_type', text),
        codec: optional('codec_name', text),
        width: optional('width', int),
        height: optional('height', int),
        duration: optional('duration', text),
        rate: optional('r_frame_rate', text),
        averageRate: optional('avg_frame_rate', text, '0/1'),
        disposition: optional('disposition', record({ isCover: optional('attached_pic', int) })),
        sideData: optional('side_data_list', listOf(record({ rotation: optional('rotation', json) })), []),
      }),
    ),
    [],
  ),
  format: optional('format', record({ duration: optional('duration', text) })),
});

/** The tracks that FFmpeg reports; none for a file that it could not read. */
export function readReport(value: unknown = {}): Track[] {
  const { streams, format } = report.read(value);
  // The cover of a song is no moving picture.
  const tracks = streams.filter(({ disposition }) => !disposition?.isCover);
  return tracks.map(({ kind, codec, width, height, duration, rate, averageRate, sideData }) => {
    const turns = sideData.filter(({ rotation }) => Math.abs(Number(rotation)) % 180 === 90).length;
    const isTurned = turns % 2 === 1;
    return {
      kind: kind === 'video' || kind === 'audio' ? kind : 'other',
      width: isTurned ? height : width,
      height: isTurned ? width : height,
      seconds: Number(duration || format?.duration) || 0,
      isAv1: codec === 'av1',
      rate: readRate(rate ?? averageRate),
    };
  });
}

/** A rate is written as a fraction, such as 30000/1001. */
function readRate(fraction: string): number {
  const [, count, seconds] = /^(\d+)\/(\d+)$/.exec(fraction) ?? [];
  return Number(count) / Number(seconds) || 0;
}
