import { lazyPage, type PageTable, page } from '../navigation/page-table';
import {
  aiFiltersRoute,
  aiPhotoResultRoute,
  aiProfileCreateRoute,
  aiVideosRoute,
  customImageToVideoRoute,
  diyLabRoute,
  frontPrivacyRoute,
  groupRoute,
  guideReviewRoute,
  homeRoute,
  hugClipCreateRoute,
  imageCropRoute,
  imageEditorRoute,
  imageToVideoDoubleGuideRoute,
  imageToVideoSingleGuideRoute,
  interestModelRoute,
  magicConfigRoute,
  magicRoute,
  prepareDiyLabRoute,
  prepareRoute,
  resultRoute,
  savedPhotoRoute,
  searchRoute,
  splashRoute,
  textToVideoGuideRoute,
  textToVideoRoute,
  toolsRoute,
  videoCreateRoute,
  videoPreviewRoute,
  videoResultRoute,
  webActivityRoute,
  welcomeRoute,
} from '../navigation/routes';
import { SplashPage } from './SplashPage';

const loadHomePage = async () => (await import('../features/home/HomePage')).HomePage;
const loadResultPage = async () => (await import('../features/photo/result/ResultPage')).ResultPage;

const loadMagicConfigPage = async () => (await import('../features/magic/MagicConfigPage')).MagicConfigPage;

/** Which page each route opens. */
export const pages: PageTable = new Map([
  page(splashRoute, SplashPage),
  lazyPage(welcomeRoute, async () => {
    const { prepareWelcome, WelcomePage } = await import('../features/onboarding');
    prepareWelcome();
    return WelcomePage;
  }),
  lazyPage(guideReviewRoute, async () => (await import('../features/onboarding')).GuideReviewPage),
  lazyPage(frontPrivacyRoute, async () => (await import('../features/onboarding')).PrivacyNoticePage),
  lazyPage(interestModelRoute, async () => {
    const { InterestChoicePage } = await import('../features/onboarding');
    loadHomePage().catch(() => undefined);
    return InterestChoicePage;
  }),
  lazyPage(homeRoute, loadHomePage),
  lazyPage(aiFiltersRoute, async () => (await import('../features/lists/AiFiltersPage')).AiFiltersPage),
  lazyPage(aiVideosRoute, async () => (await import('../features/lists/AiVideosPage')).AiVideosPage),
  lazyPage(webActivityRoute, async () => (await import('../features/web/WebPage')).WebPage),
  lazyPage(searchRoute, async () => (await import('../features/search/SearchPage')).SearchPage),
  lazyPage(groupRoute, async () => (await import('../features/lists/GroupPage')).GroupPage),
  lazyPage(imageCropRoute, async () => (await import('../features/creation/ImageCropPage')).ImageCropPage),
  lazyPage(prepareRoute, async () => {
    const { PreparePage } = await import('../features/photo/prepare/PreparePage');
    // Its button leads there; nobody should wait for the code then.
    loadResultPage().catch(() => undefined);
    return PreparePage;
  }),
  lazyPage(resultRoute, loadResultPage),
  lazyPage(magicRoute, async () => {
    const { MagicPage } = await import('../features/magic/MagicPage');
    loadMagicConfigPage().catch(() => undefined);
    return MagicPage;
  }),
  lazyPage(magicConfigRoute, loadMagicConfigPage),
  lazyPage(imageEditorRoute, async () => (await import('../features/decorate/DecoratePage')).DecoratePage),
  lazyPage(toolsRoute, async () => (await import('../features/tools/ToolsPage')).ToolsPage),
  lazyPage(
    prepareDiyLabRoute,
    async () => (await import('../features/photo/prepare/PrepareDiyLabPage')).PrepareDiyLabPage,
  ),
  lazyPage(diyLabRoute, async () => (await import('../features/lab/DiyLabPage')).DiyLabPage),
  lazyPage(textToVideoRoute, async () => (await import('../features/video/create/TextToVideoPage')).TextToVideoPage),
  lazyPage(
    customImageToVideoRoute,
    async () => (await import('../features/video/photos/PhotoClipPage')).CustomPhotoClipPage,
  ),
  lazyPage(hugClipCreateRoute, async () => (await import('../features/video/photos/PhotoClipPage')).HugClipPage),
  lazyPage(videoCreateRoute, async () => (await import('../features/video/redraw/RedrawPage')).RedrawPage),
  lazyPage(
    textToVideoGuideRoute,
    async () => (await import('../features/video/create/TextToVideoGuidePage')).TextToVideoGuidePage,
  ),
  lazyPage(
    imageToVideoSingleGuideRoute,
    async () => (await import('../features/creation/guides/OnePhotoGuidePage')).OnePhotoGuidePage,
  ),
  lazyPage(
    imageToVideoDoubleGuideRoute,
    async () => (await import('../features/creation/guides/TwoPhotosGuidePage')).TwoPhotosGuidePage,
  ),
  lazyPage(
    aiProfileCreateRoute,
    async () => (await import('../features/portraits/create/CreateProfilePage')).CreateProfilePage,
  ),
  lazyPage(aiPhotoResultRoute, async () => (await import('../features/portraits/ResultPage')).ResultPage),
  lazyPage(savedPhotoRoute, async () => (await import('../features/works/page/SavedPhotoPage')).SavedPhotoPage),
  lazyPage(videoResultRoute, async () => (await import('../features/works/result/VideoResultPage')).VideoResultPage),
  lazyPage(videoPreviewRoute, async () => (await import('../features/works/result/VideoPreviewPage')).VideoPreviewPage),
]);
