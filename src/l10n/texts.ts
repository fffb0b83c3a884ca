import { computed, signal, useValue } from '../common/signals';
import { en } from './en';

/** Every locale's table has the keys of the English one. */
export type L = { [Key in keyof typeof en]: (typeof en)[Key] extends string ? string : (typeof en)[Key] };

const table = signal<L>(en);
/** The texts of the current locale, for code that is no component. */
export const texts = computed(() => table.value);
/** The texts of the current locale, for components. */
export const useTexts = (): L => useValue(texts);
