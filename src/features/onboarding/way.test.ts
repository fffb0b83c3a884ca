import { expect, test } from 'vitest';
import {
  frontPrivacyRoute,
  guideReviewRoute,
  homeRoute,
  interestModelRoute,
  welcomeRoute,
} from '../../navigation/routes';
import { pageAfter } from './way';

const short = [welcomeRoute, homeRoute];
const whole = [welcomeRoute, frontPrivacyRoute, interestModelRoute, homeRoute];

test.each([
  { decided: { showsRatePage: true, initialModelId: 102 }, way: [welcomeRoute, guideReviewRoute, homeRoute] },
  { decided: { showsRatePage: true }, way: [welcomeRoute, guideReviewRoute, ...whole.slice(1)] },
  { decided: { showsRatePage: false, initialModelId: 102 }, way: short },
  { decided: {}, way: whole },
  { decided: { initialModelId: 0 }, way: whole },
])('with $decided a new user comes home', ({ decided, way }) => {
  const walked = [welcomeRoute];
  while (walked.at(-1) !== homeRoute) walked.push(pageAfter(walked.at(-1) ?? homeRoute, decided));
  expect(walked.map(({ path }) => path)).toEqual(way.map(({ path }) => path));
});
