interface Choice {
  accept: 'image/*' | 'video/*';
  multiple?: boolean;
  /** A whole folder with all that lies in it. */
  folder?: boolean;
  /** Opens the phone's camera app in place of its files. */
  capture?: 'environment' | 'user';
}

/** An input that nobody holds may be gone before the user has chosen, and nobody would hear of the choice. */
const waiting = new Set<HTMLInputElement>();

function choose({ accept, multiple = false, folder = false, capture }: Choice): Promise<File[]> {
  const input = document.createElement('input');
  input.type = 'file';
  input.accept = accept;
  input.multiple = multiple;
  input.webkitdirectory = folder;
  if (capture) input.capture = capture;
  waiting.add(input);
  return new Promise<File[]>((resolve) => {
    input.onchange = () => resolve([...(input.files ?? [])]);
    input.oncancel = () => resolve([]);
    input.click();
  }).finally(() => waiting.delete(input));
}

const first = async (chosen: Promise<File[]>): Promise<File | undefined> => (await chosen)[0];

/** The system's own ways to choose something. They give nothing when the user closes them. */
export const systemPicker = {
  pickImage: () => first(choose({ accept: 'image/*' })),
  pickImages: () => choose({ accept: 'image/*', multiple: true }),
  pickFolder: () => choose({ accept: 'image/*', folder: true }),
  pickVideo: () => first(choose({ accept: 'video/*' })),
  takePhoto: (lens: 'back' | 'front') =>
    first(choose({ accept: 'image/*', capture: lens === 'front' ? 'user' : 'environment' })),
};
