import { useEffect } from 'react';
import { appPrefs } from '../../../data/settings';
import { useTexts } from '../../../l10n/texts';
import type { PageProps } from '../../../navigation/route';
import type { imageToVideoSingleGuideRoute } from '../../../navigation/routes';
import { PhotoGuide } from './PhotoGuide';

export function OnePhotoGuidePage({ close }: PageProps<typeof imageToVideoSingleGuideRoute>) {
  const texts = useTexts();
  useEffect(() => void appPrefs.imageToVideoGuideShown.set(true), []);
  return (
    <PhotoGuide
      people="one"
      example="img_full_body_tips_2.webp"
      rules={[texts.facingForward, texts.noBlocked, texts.clearUpper]}
      heading={texts.badSamplesUpper}
      mistakes={[
        ['img_full_face_bad_1.webp', texts.faceBlocked],
        ['img_full_face_bad_2.webp', texts.facingSideways],
        ['img_full_face_bad_3.webp', texts.halfFace],
        ['img_full_body_bad_5.webp', texts.dimLight],
      ]}
      close={() => close()}
    />
  );
}
