/** The features that the operators can switch, and what the game does until the server has answered. */

interface KnownFlag {
  /**
   * The literal type limits this registry to switches, though flags in general can also hold text
   * or numbers.
   */
  kind: 'boolean';
  fallback: boolean;
  description: string; // for the operators
}

/**
 * Both helpers must stand above the registry, which calls them while the module loads.
 */
const onByDefault = (description: string): KnownFlag => ({ kind: 'boolean', fallback: true, description });
const offByDefault = (description: string): KnownFlag => ({ kind: 'boolean', fallback: false, description });

/**
 * `satisfies` checks each entry but keeps the exact keys, from which `FlagKey` is derived; a plain
 * Record annotation would widen them to string.
 */
export const flagRegistry = {
  'store.showcase_phone': onByDefault(
    'Phones: the Store’s showcase camera frames the look you tap (off: the stage shows the plain table view).',
  ),
  'tour.boss_intro': onByDefault(
    'World Tour: a boss’s intro card the first time you play it (off: straight in).',
  ),
  'menu.play_now': onByDefault(
    'Main menu: newcomers get the big “Play now” door first (off: the usual four doors).',
  ),
  'auth.apple_ios': offByDefault(
    'iOS app only: the “Sign in with Apple” button on the sign-in screen (off: hidden). Native plugin not wired yet.',
  ),
  'auth.google_native': offByDefault(
    'Android/iOS app only: “Sign in with Google” through Google’s native sheet (off: no Google button in the app).',
  ),
} as const satisfies Record<string, KnownFlag>;

export type FlagKey = keyof typeof flagRegistry;

/**
 * Looks at own keys only, so an inherited name such as "toString" is no flag.
 */
export function isFlagKey(key: string): key is FlagKey {
  return Object.hasOwn(flagRegistry, key);
}

/**
 * Object.keys is typed as string[]; the filter narrows it without a cast and drops nothing.
 */
export const flagKeys: readonly FlagKey[] = Object.keys(flagRegistry).filter(isFlagKey);
