import { uniqueTime } from '../../../common/unique-time';
import { files, type Path } from '../../../platform/files';
import { readSource } from '../../../platform/sources';

/** A wish that only has to be tapped. */
export interface Preset {
  /** Names it in the user's language. */
  label: PresetName;
  prompt: string;
  /** Among `assets/images`. */
  cover: string;
  /** Goes with the words. */
  picture?: string;
}

export const presets: readonly Preset[] = [
  {
    label: 'polaroid',
    prompt:
      "Use your camera to create a full-body Polaroid photo of all characters, using a 35mm-equivalent lens. All characters should be facing the camera and interacting closely, with a white curtain behind them. All characters' faces should be clearly visible, maintaining a reasonable height/size for each character, and maintaining consistent facial features, hairstyles, clothing, and style. Ensure they are appropriately dressed. Check the number of characters. The photo should look like a casual snapshot, with a slight sense of movement.",
    cover: 'img_polaroid.webp',
    picture: 'img_polaroid_preset.jpg',
  },
  {
    label: 'studio',
    prompt:
      "Focusing on the character in the image, maintaining their facial features, I created a professional black and white artistic portrait, showcasing a close-up of the body from the waist up. Delicate makeup was applied, creating an overall sense of high-end fashion. The subject was dressed in high-quality black clothing: women could choose a black top or dress, while men could wear a black shirt or suit. The image was recomposed, with the subject standing sideways, turning their head to face the camera with a focused smile. The subject's face was perfectly sharp, with delicate features and clear, translucent skin. A clean, gradient background, from dark gray to black, enhanced the cinematic atmosphere and created a captivating effect. Combined with the texture of black and white film and the hazy, smearing effects of slow shutter speed, the image imbued with a retro, artistic feel, showcasing a sophisticated photographic aesthetic.",
    cover: 'img_studio.webp',
  },
  {
    label: 'figure',
    prompt:
      "The image subject has been redesigned as a full-body, high-precision matte, 1/7 scale commercial PVC figure, depicted in a realistic setting. The figure's packaging and computer desktop are in the background, with a 3D modeling software interface displayed behind the computer, showcasing the corresponding figure's design. We are looking for hyper-realistic, detailed image generation prompts to highlight the figure's shape, color, and texture, recreating the desktop display atmosphere. A round, transparent acrylic base is used! The base is plain. The computer screen displays the figure's ZBrush modeling process, with the toy box with the original artwork printed next to it.",
    cover: 'img_figure.webp',
  },
  {
    label: 'aiHair',
    prompt:
      "Change the character's hairstyle to long curly purple hair. Keep the original image's composition, lighting, and facial features unchanged.",
    cover: 'img_ai_hair.webp',
  },
  {
    label: 'dressUp',
    prompt:
      "Change the character's clothing to a white silk dress. Keep the original image's composition, lighting, and facial features, as well as the hairstyle, unchanged.",
    cover: 'img_dressup.webp',
  },
  {
    label: 'aiLover',
    prompt:
      "Add a partner of the opposite gender to the main character in the image, creating an intimate couple portrait. Have both characters smile towards the camera, and adjust their poses to convey a romantic relationship. Ensure the character's clothing and pose are elegant and appropriate, preserving the original character's facial features, clothing, and hairstyle, as well as the background and visual style.",
    cover: 'img_partner.webp',
  },
  {
    label: 'cosplay',
    prompt:
      "Create a realistic, photographic photo of a real-life cosplay performance featuring the character in the image, using a 35mm lens. The photo is a close-up of the character from the knees up. The character's pose is natural, embodying the cosplayer's performance. Their expression is lively and joyful. The hairstyle, color, and accessories are redesigned based on the source image and recreated for a realistic look. The character's facial features are rendered with realistic proportions and textures, with delicate makeup and skin texture clearly visible under the light. Using the source image's clothing style, color, pattern, and accessories, redesign a realistic cosplay costume. The costume should resemble the original costume in appearance and be completely realistic. Every detail is enhanced with realistic, three-dimensional lighting and shadow effects. The environment is recreated to resemble a comic convention, creating a sense of presence and authenticity. Include pedestrians. Use a wide aperture and a heavily blurred background. The photography style evokes professional portraiture or fashion editorial photography, focusing on the character and highlighting their presence. Lighting is natural and dramatic, with precise focus on the character's face. The final result is a top-notch real-life cosplay work that combines real texture and artistic expression.",
    cover: 'img_cosplay.webp',
  },
  {
    label: 'poster',
    prompt:
      "Create a compelling movie poster featuring the character in the image, tailoring the character to the appropriate film genre. The poster should feature a prominent film title at the top, with a concise subtitle below. Redesign the character's pose and movement, placing them in the center of the poster. Their posture should fully capture the film's essence. The background should be a scene from the film's most iconic and visually striking. Include several supporting characters in the poster, whose positioning and poses should coordinate with the main character and background to create a sense of narrative. The overall visual style of the poster should faithfully retain the style of the original image to ensure consistency. All text on the poster should be in English. Simulate the complete text layout of a real movie poster.",
    cover: 'img_poster.webp',
  },
  {
    label: 'comic',
    prompt:
      "Create a comic strip featuring the character in the image, telling an adventure story befitting their identity. Use multiple panels to convey plot changes, using a variety of compositions and perspectives within each panel. Each panel must feature the character's face. Include at least one panel in a close-up. Include simple plot twists, appropriate dialogue, and comedic elements. Include appropriate comic elements: speech bubbles, speed lines, and dot patterns. All text must be in English! Use a typical color dot pattern comic style, retaining hand-drawn textures.",
    cover: 'img_comics.webp',
  },
  {
    label: 'character',
    prompt:
      "Create a character concept sketch featuring the character in the image. Demonstrate professional character concept design, showing the character from three angles (front, side, and back), with close-ups of various poses and facial expressions. Draw on textured sketching paper, including a visible hand sketch and some English captions. The final design should fully capture the character's appearance, personality, and demeanor.",
    cover: 'img_character.webp',
  },
];

type PresetName =
  'polaroid' | 'studio' | 'figure' | 'aiHair' | 'dressUp' | 'aiLover' | 'cosplay' | 'poster' | 'comic' | 'character';

/** The pictures that come with a preset, as files of the page. */
export async function picturesOf({ picture }: Preset, folder: Path): Promise<readonly Path[]> {
  if (!picture) return [];
  const path = `${folder}/preset_${uniqueTime()}.jpg`;
  await files.write(path, await readSource(`assets/images/${picture}`));
  return [path];
}
