import { useEffect } from 'react';
import { useTexts } from '../../../l10n/texts';
import type { PageProps } from '../../../navigation/route';
import type { imageToVideoDoubleGuideRoute } from '../../../navigation/routes';
import { PhotoGuide } from './PhotoGuide';
import { markUserHelpShown } from './user-help';

export function TwoPhotosGuidePage({ close }: PageProps<typeof imageToVideoDoubleGuideRoute>) {
  const texts = useTexts();
  useEffect(() => markUserHelpShown('hugCreateGuide'), []);
  return (
    <PhotoGuide
      people="two"
      example="ic_create_guider_normal.webp"
      rules={[texts.upperBodyShot, texts.clearUpper, texts.noBlocked, texts.frontView]}
      heading={texts.dontPickPhotosLikeThese}
      mistakes={[
        ['ic_create_guider_error01.webp', texts.blurry],
        ['ic_create_guider_error02.webp', texts.tooClose],
        ['ic_create_guider_error03.webp', texts.tooFar],
      ]}
      close={() => close()}
    />
  );
}
