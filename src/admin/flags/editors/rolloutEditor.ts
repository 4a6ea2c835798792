import { percentToBp } from '#admin/flags/flagTexts';
import { makeElement } from '#elements/makeElement';
import { numberInput } from './fields';

const range = { min: 0, max: 100, step: 0.01 };

/** A share of the players, by a slider or in numbers. */
export function rolloutEditor(
  basisPoints: number,
  onChange: (basisPoints: number) => void,
  testid: string,
  label = 'Rollout',
): HTMLElement {
  const slider = makeElement('input', {
    type: 'range',
    ...range,
    testid: `${testid}-slider`,
    'aria-label': `${label} (slider)`,
  });
  const percent = numberInput({ ...range, testid, label: `${label} percent` }, basisPoints / 100, (text) => {
    if (!text) return;
    const typed = percentToBp(text);
    slider.value = String(typed / 100);
    onChange(typed);
  });
  slider.value = String(basisPoints / 100);
  slider.addEventListener('input', () => {
    percent.value = slider.value;
    onChange(percentToBp(slider.value));
  });
  return makeElement('div', { class: 'adm-row flg-rollout' }, label, slider, percent, '%');
}
