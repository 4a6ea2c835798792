import { expect, it } from 'vitest';
import { Latest } from './Latest';

it('an answer counts until another question is asked', () => {
  const questions = new Latest();
  const first = questions.ask();
  const nextPage = questions.current;
  expect([first(), nextPage()]).toEqual([true, true]);
  const second = questions.ask();
  expect([first(), nextPage(), second()]).toEqual([false, false, true]);
  questions.drop();
  expect(second()).toBe(false);
});
