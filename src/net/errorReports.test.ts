import { afterEach, expect, it, vi } from 'vitest';
import { startErrorReports } from './errorReports';

afterEach(() => vi.unstubAllGlobals());

it('operators hear of every error that nobody caught', () => {
  const page = new EventTarget();
  vi.stubGlobal('addEventListener', page.addEventListener.bind(page));
  vi.stubGlobal('location', { pathname: '/' });
  const heard: string[] = [];
  startErrorReports(({ message }) => heard.push(message), '1');
  const error = new Error('No ball');
  page.dispatchEvent(Object.assign(new Event('error'), { error, message: 'Uncaught Error: No ball' }));
  page.dispatchEvent(Object.assign(new Event('unhandledrejection'), { reason: new Error('No table') }));
  expect(heard).toEqual(['No ball', 'No table']);
});
