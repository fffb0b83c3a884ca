import { expect, test, vi } from 'vitest';
import { Scope } from './scope';

test('what fails to end keeps nothing else from ending', () => {
  vi.spyOn(console, 'error').mockImplementation(() => undefined);
  const scope = new Scope();
  const ended: string[] = [];
  const make = (name: string, fault?: Error) => ({
    dispose() {
      if (fault) throw fault;
      ended.push(name);
    },
  });
  scope.keep('old', () => make('old'));
  scope.keep('broken', () => make('broken', new Error('broken')));
  scope.keep('new', () => make('new'));
  scope.dispose();
  expect(ended).toEqual(['new', 'old']);
});
