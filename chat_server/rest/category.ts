/*
 * Lists a user's sidebar categories for one team and saves changes to them. Reads and writes both
 * start from the sidebar helper, which settles the user and the team before any category is looked
 * up. A change is laid over the stored category and the whole batch is then saved at once.
 */
import type {CategoriesWithOrder, RawCategory} from '@/types/category';

import {found} from '../http/errors';
import {type Context, route} from '../http/router';
import {ownUser, permittedTeam} from '../state/access';
import {categoriesOf, saveCategories} from '../state/category';

type SidebarContext = Context<'userId' | 'teamId'>;

export const categoryRoutes = [
  route('GET /users/:userId/teams/:teamId/channels/categories', (context): CategoriesWithOrder => {
    const categories = sidebar(context);
    return {categories, order: categories.map(({id}) => id)};
  }),
  route('GET /users/:userId/teams/:teamId/channels/categories/order', (context) => sidebar(context).map(({id}) => id)),
  route('GET /users/:userId/teams/:teamId/channels/categories/:categoryId', (context) =>
    requireCategory(context, context.params.categoryId),
  ),
  route('PUT /users/:userId/teams/:teamId/channels/categories', (context) => {
    const {state, params, body} = context;
    // An unknown id throws while the list is still being built, so nothing of the batch is saved.
    // A display name is taken for custom categories only, and repeated channel ids collapse: a, b,
    // a becomes a, b.
    const changed = body.list().map((entry) => {
      const category = requireCategory(context, entry.field('id').text());
      return {
        ...category,
        ...(category.type === 'custom' && entry.textFields('display_name')),
        sorting: entry.field('sorting').oneOf(['', 'alpha', 'recent', 'manual'], category.sorting),
        muted: entry.field('muted').flag(),
        collapsed: entry.field('collapsed').flag(),
        channel_ids: [...new Set(entry.field('channel_ids').texts())],
      };
    });
    return saveCategories(state, ownUser(context).id, params.teamId, changed);
  }),
];

function sidebar(context: SidebarContext): RawCategory[] {
  return categoriesOf(context.state, ownUser(context).id, permittedTeam(context, context.params.teamId).id);
}

/**
 * Searches only the user's own sidebar in this team, so a category from elsewhere is not found.
 */
function requireCategory(context: SidebarContext, categoryId: string): RawCategory {
  return found(
    sidebar(context).find(({id}) => id === categoryId),
    'category',
  );
}
