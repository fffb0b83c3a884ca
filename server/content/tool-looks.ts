import type { Listed } from './listed.ts';
import { dressUpOptions, hairOptions, makeupOptions, muscleOptions } from './tool-options.ts';

const options = [...hairOptions, ...muscleOptions, ...dressUpOptions, ...makeupOptions];

function look(name: string, ...words: string[]): Listed {
  const template = options.find(({ model_name }) => model_name === name);
  if (!template) throw new Error(`No tool has a look "${name}".`);
  return { template, words, heat: 400 };
}

/** Looks of the tools with cards of their own. A tap opens the tool and begins with that look. */
export const toolLooks: Listed[] = [
  look('Rose', 'hair', 'color', 'pink'),
  look('Smoky Eye', 'makeup', 'beauty', 'eyes'),
  look('Burgundy', 'clothes', 'fashion'),
  look('Boxer', 'muscle', 'strong'),
  look('Balayage', 'hair', 'color'),
  look('Tartan', 'clothes', 'outfit', 'fashion'),
];
