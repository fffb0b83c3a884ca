import { requestHighRes } from '../../../net/api/drawing';
import { asksForPhoto, type DrawFailureNotice, drawFailureNotice, drawServices, showDrawFailure } from '../../jobs';
import type { ResultPageState } from '../result/page-state';
import { makeLargeCopy } from './large-copy';
import { trackCopy, trackCopyOrder } from './track-copy';

/** Has the picture in front made larger. */
export function orderLargeCopy({ results, extra }: ResultPageState): void {
  const source = results.selected.peek();
  if (!source) return;
  const template = { model_id: source.draw.peek().values.template.id };
  trackCopyOrder(template);
  makeLargeCopy(results, source, {
    draws: drawServices,
    request: requestHighRes,
    hear: (news) => trackCopy(news, template, extra.drawnFrom),
    async tellFailure(error) {
      const isWanted = await showDrawFailure(noticeOf(error));
      if (isWanted) trackCopyOrder(template);
      return isWanted;
    },
  });
}

/** Another photo would not help: the picture itself was good enough to be drawn. */
function noticeOf(error: unknown): DrawFailureNotice {
  const notice = drawFailureNotice(error);
  return asksForPhoto(notice) ? { kind: 'sheet', sheet: 'service_exception' } : notice;
}
