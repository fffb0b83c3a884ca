import { systemClock } from '../../../common/clock';
import { type DrawModel, makeDrawModel } from '../../../data/draw-model';
import { usualDrawValues } from '../../../data/photo-draw';
import type { DrawProcessResponse } from '../../../net/api/answers';
import type { Path } from '../../../platform/files';
import { ResultPageState } from '../result/page-state';
import { PhotoResults, type ResultServices } from '../result/results';

/** A result page whose pictures are there at once, for trying out what lies around them. */
export function trialResults(
  template: Partial<DrawModel>,
  picture: Path,
  services: Partial<ResultServices> = {},
): ResultPageState {
  const size = { width: 768, height: 1024 };
  const values = { ...usualDrawValues, template: makeDrawModel(template), photo: picture, size };
  let draws = 0;
  const answer = async () =>
    ({
      drawRequestId: `draw ${draws++}`,
      status: 'SUCCEED',
      progress: { process: 1, inLine: 0, secondsLeft: 0, minSecondsLeft: 0 },
      drawNum: 1,
      imageUrls: [picture],
    }) as unknown as DrawProcessResponse;
  const results = new PhotoResults({
    draws: {
      clock: systemClock,
      upload: async () => 'key',
      ask: answer,
      reconnect: async () => false,
    },
    request: answer,
    fetch: async (path) => ({ path, shown: path, tile: path, size }),
    begin: () => undefined,
    hear: () => undefined,
    tellFailure: () => undefined,
    refuse: () => undefined,
    removeFile: () => undefined,
    ...services,
  });
  results.start(values, { taskType: 'main' });
  return new ResultPageState({ values, origin: { source: 'home' } }, results);
}
