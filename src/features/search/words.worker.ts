import { answerCalls } from '../../platform/worker-answers';
import { closeness, comparable } from './closeness';
import type { WordCalls } from './search-service';

/** More than anybody reads; one letter fits nearly all words. */
const mostWords = 50;

const calls: WordCalls = {
  find(typed, words) {
    const wanted = comparable(typed);
    return words
      .map(({ text, heat }) => ({ text, heat, fit: closeness(wanted, comparable(text)) }))
      .filter(({ fit }) => fit > 0)
      .sort((a, b) => b.fit - a.fit || b.heat - a.heat)
      .slice(0, mostWords)
      .map(({ text }) => text);
  },
};

answerCalls(calls);
