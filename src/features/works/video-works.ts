import { videoServices } from './services';
import { VideoWorks } from './works';

/** The user's video works. */
export const videoWorks = new VideoWorks(videoServices);
