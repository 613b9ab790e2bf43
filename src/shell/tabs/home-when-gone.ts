import type { NavigationAction, Router, TabNavigationState } from 'expo-router/react-navigation';
import { HOUSE_TABS } from '@/core/gate/gate-rules';

type State = TabNavigationState<Record<string, object | undefined>>;

/**
 * Opens Home in place of a tab that this user doesn't have, whether a link or old news asked for it or the house went
 * while it was open. The navigator by itself would open the first tab, or nothing.
 */
export function homeWhenGone<Action extends NavigationAction>(original: Router<State, Action>) {
  const atHome = (state: State): State => {
    const home = state.routes.find(({ name }) => name === 'index');
    return home ? original.getStateForRouteFocus(state, home.key) : state;
  };
  return {
    getRehydratedState(partial, options) {
      const state = original.getRehydratedState(partial, options);
      const asked = partial.routes[partial.index ?? 0]?.name;
      return asked && !options.routeNames.includes(asked) ? atHome(state) : state;
    },
    getStateForAction(state, action, options) {
      const { name } = (action.payload ?? {}) as { name?: string };
      const isGone = name !== undefined && HOUSE_TABS.includes(name) && !options.routeNames.includes(name);
      return isGone ? atHome(state) : original.getStateForAction(state, action, options);
    },
    getStateForRouteNamesChange(state, options) {
      const next = original.getStateForRouteNamesChange(state, options);
      return options.routeNames.includes(state.routes[state.index]!.name) ? next : atHome(next);
    },
  } satisfies Partial<Router<State, Action>>;
}
