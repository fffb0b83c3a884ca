/** What a file says about one of its tracks. */
export interface Track {
  kind: 'video' | 'audio' | 'other';
  /** As the picture is seen: upright. */
  width?: number;
  height?: number;
  seconds?: number;
  /** Frames in a second. */
  rate?: number;
  /** A format that browsers play, but our FFmpeg can't decode. */
  isAv1?: boolean;
}
