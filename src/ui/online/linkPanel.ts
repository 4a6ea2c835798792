import { makeElement } from '#elements/makeElement';
import type { LinkConditions } from '#net/linkConditions';
import type { OnlineActions } from './onlineActions';

/** For developers: plays the next match over a worse line. Only on pages opened with `?debug`. */
export function linkPanel(
  actions: Pick<OnlineActions, 'getLinkConditions' | 'setLinkConditions'>,
): HTMLElement | null {
  if (!new URLSearchParams(location.search).has('debug')) return null;
  const { delayMs, jitterMs, loss }: LinkConditions = actions.getLinkConditions() ?? {
    delayMs: 0,
    jitterMs: 0,
    loss: 0,
  };
  const delay = amountField('sim-lag', 5, delayMs);
  const jitter = amountField('sim-jitter', 5, jitterMs);
  const lost = amountField('sim-loss', 1, Math.round(loss * 100));
  const panel = makeElement(
    'details',
    { class: 'link-panel' },
    makeElement('summary', {}, 'Simulated network (dev)'),
    makeElement('label', {}, 'Delay ms', delay),
    makeElement('label', {}, 'Jitter ms', jitter),
    makeElement('label', {}, 'Loss %', lost),
  );
  panel.addEventListener('change', () => {
    const amounts = [delay, jitter, lost].map(({ value }) => Math.max(0, Number(value)));
    const [delayMs, jitterMs, percent] = amounts;
    const isWorse = amounts.some((amount) => amount > 0);
    actions.setLinkConditions(isWorse ? { delayMs, jitterMs, loss: Math.min(1, percent / 100) } : null);
  });
  return panel;
}

const amountField = (testId: string, step: number, value: number): HTMLInputElement =>
  makeElement('input', { class: 'text-input', type: 'number', min: 0, step, value, testid: testId });
