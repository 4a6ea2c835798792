/*
 * Feeds errors to a reporter and checks the reports it hands to `send`: what is scrubbed from
 * message, path and stack, and how repeats and the total are limited.
 */
import { expect, it } from 'vitest';
import { type ErrorReport, ErrorReporter } from './ErrorReporter';

function reporter() {
  // Messages already told are remembered per reporter, so each test needs a new one.
  const sent: ErrorReport[] = [];
  const path = () => '/?reset=secret';
  const errors = new ErrorReporter({
    send: (report) => sent.push(report),
    release: '1',
    sid: () => 's',
    path,
  });
  return { sent, errors };
}

// The token is 4 × 10 = 40 characters, above the 32 that get blotted out; the `!` is not part of
// the run and stays.
it.each<[string, unknown, string]>([
  ['a link', new Error('No answer from https://kestrova.example/api/me?token=abc'), 'No answer from /api/me'],
  ['a token', `bad ${'a1_-'.repeat(10)}!`, 'bad …!'],
  ['an e-mail address', 'no user ann@kestrova.example here', 'no user … here'],
  ['a plain record', { code: 5 }, '{"code":5}'],
  ['an empty text', ' ', 'Unknown error'],
  ['nothing', undefined, 'undefined'],
])('%s in an error', (_, error, message) => {
  const { sent, errors } = reporter();
  errors.report(error);
  expect(sent).toMatchObject([{ message, url: '/' }]);
});

it('tells of five different errors and of none twice', () => {
  const { sent, errors } = reporter();
  // The second `a` is a repeat, and `f` would be the sixth different message.
  for (const text of ['a', 'a', 'b', 'c', 'd', 'e', 'f']) errors.report(text);
  expect(sent.map(({ message }) => message)).toEqual(['a', 'b', 'c', 'd', 'e']);
});

it('cuts a stack to thirty lines without hosts', () => {
  const { sent, errors } = reporter();
  errors.report('deep', 'at hit (https://kestrova.example/assets/a.js?v=2:10:5)\n'.repeat(50));
  const lines = sent[0].stack?.split('\n') ?? [];
  expect([lines.length, lines[0]]).toEqual([30, 'at hit (/assets/a.js)']);
});
