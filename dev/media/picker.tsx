/*
 * Lets a person try the photo picker by hand against a chosen answer from the photo library. The
 * select writes that answer into the shared `systemAnswer`, a button per template starts
 * `pickPhotoWithSamples` with a model from `makeDrawModel`, and one more button goes to
 * `pickFromGallery`. Both ways run through `show`, which waits for the outcome and keeps it in
 * state, where it is printed as JSON and drawn as pictures that can be saved.
 */
import { useState } from 'react';
import { ModelType, TemplateId, videoContentType } from '../../src/data/codes';
import { type DrawModel, makeDrawModel } from '../../src/data/draw-model';
import { pickFromGallery, pickPhotoWithSamples } from '../../src/media/picker/pick-photo';
import type { PickedPhoto } from '../../src/media/picker/picked-photo';
import { saveImageToGallery } from '../../src/media/saving';
import { type LibraryAccess, systemAnswer } from '../../src/platform/photo-library';
import { AppImage } from '../../src/ui/AppImage';
import { AppButton } from '../../src/ui/buttons';

/**
 * The key serves as label and React key of a button, so it has to be unique; the value holds just
 * the fields handed to `makeDrawModel`.
 */
const templates: Record<string, Partial<DrawModel>> = {
  'Any photo': {},
  'Two faces': { modelType: ModelType.couple },
  'Two persons for a video': { type: videoContentType, inputElement: 1 },
  'A face': { modelType: ModelType.makeup },
  'A person': { modelType: ModelType.muscle },
  'An old photo': { id: TemplateId.enhancer },
  'Half a body': { id: TemplateId.dressUp },
  'A photo like these': { demoImages: ['/assets/images/history_sample33.jpg'].map((path) => location.origin + path) },
};
const answers: LibraryAccess[] = ['limited', 'authorized', 'denied', 'restricted'];

export default function Picker() {
  const [photos, setPhotos] = useState<readonly PickedPhoto[]>();
  // An undefined outcome clears an earlier pick and brings back 'No photo'. An empty array counts
  // as true and prints an empty text instead.
  const show = async (picking: Promise<readonly PickedPhoto[] | undefined>) => setPhotos(await picking);
  return (
    <>
      <label>
        The system gives{' '}
        <select
          defaultValue={systemAnswer.libraryAccess}
          onChange={({ target }) => {
            // Changes a shared object and no React state, so nothing renders again; the select is
            // uncontrolled and keeps its own display.
            systemAnswer.libraryAccess = target.value as LibraryAccess;
          }}
        >
          {answers.map((answer) => (
            <option key={answer}>{answer}</option>
          ))}
        </select>
      </label>
      {Object.entries(templates).map(([name, given]) => (
        <AppButton
          key={name}
          label={name}
          onTap={() => void show(pickPhotoWithSamples({ template: makeDrawModel(given) }))}
        />
      ))}
      <AppButton label="From the system" onTap={() => void show(pickFromGallery().then((photo) => photo && [photo]))} />
      <output>{photos ? photos.map((photo) => JSON.stringify(photo)).join('\n') : 'No photo'}</output>
      {photos?.map(({ path }) => (
        <figure key={path}>
          <AppImage source={path} fit="contain" style={{ height: 200 }} />
          <AppButton label="Save" onTap={() => void saveImageToGallery(path)} />
        </figure>
      ))}
    </>
  );
}
