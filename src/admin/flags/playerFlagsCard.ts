import './flags.css';
import type { AdminContext } from '#admin/kit/AdminContext';
import { actionButton, dataTable, explained, statusBadge } from '#admin/kit/blocks';
import { errorText } from '#admin/kit/formats';
import { routeHash } from '#admin/kit/routes';
import { type Child, makeElement } from '#elements/makeElement';
import type { FlagDefinition, FlagTrace } from '#wire/flagModel';
import { FlagsApi } from './FlagsApi';
import { flagValueText } from './flagTexts';

/** What every flag serves one player. Built once for each dossier: it keeps what it has found. */
export function playerFlagsCard(ctx: AdminContext, userId: string): HTMLElement {
  const card = makeElement('div', { class: 'flg-player', testid: 'admin-player-flags' });
  if (ctx.me.role !== 'superadmin') {
    card.append('Feature flags are managed by superadmins.');
    return card;
  }
  const results = makeElement('div', {});
  const evaluate = async (): Promise<void> => {
    button.disabled = true;
    results.replaceChildren('Evaluating…');
    const api = new FlagsApi(ctx.api.account);
    try {
      const { flags } = await api.list();
      const live = flags.filter(({ archivedAt }) => archivedAt === null);
      const traces = await Promise.all(
        live.map(({ key }) => api.evaluate(key, { userId }).catch(() => null)), // the others still count
      );
      results.replaceChildren(live.length > 0 ? tableOf(live, traces) : 'No flags.');
    } catch (error) {
      results.replaceChildren(makeElement('p', { class: 'adm-error', role: 'alert' }, errorText(error)));
    }
    button.disabled = false;
    button.textContent = 'Evaluate again';
  };
  const button = actionButton(
    'Evaluate flags for this player',
    'admin-player-flags-load',
    () => void evaluate(),
  );
  card.append(
    explained('What every flag serves this player now. Overrides are set on the flag’s page.'),
    button,
    results,
  );
  return card;
}

const tableOf = (flags: readonly FlagDefinition[], traces: readonly (FlagTrace | null)[]): HTMLElement =>
  dataTable(
    'admin-player-flags-table',
    ['Flag', 'Value', 'Why'],
    flags.map((flag, index) => {
      const trace = traces[index]?.trace;
      return {
        id: flag.key,
        cells: [
          makeElement('a', { class: 'adm-mono', href: routeHash({ tab: 'flags', id: flag.key }) }, flag.key),
          makeElement('code', {}, flagValueText(trace?.value)),
          whyOf(flag, trace),
        ],
      };
    }),
  );

function whyOf({ rules }: FlagDefinition, trace: FlagTrace['trace'] | undefined): Child {
  if (!trace) return statusBadge('error', 'bad');
  if (trace.reason === 'override') return statusBadge('override', 'warn');
  if (trace.reason !== 'rule') return trace.reason;
  return `rule ${rules.find(({ id }) => id === trace.ruleId)?.name ?? trace.ruleId}`;
}
