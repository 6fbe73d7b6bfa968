/** A module's own map or set would go on knowing a server whose session has ended, and perhaps another user's data. */
const endsWithSession = {
  create(context) {
    const own = new Set();
    return {
      Program({body}) {
        for (const statement of body) {
          const {declarations = []} = statement.declaration ?? statement;
          for (const {id, init} of declarations) {
            if (init?.type === 'NewExpression' && /^(Map|Set)$/.test(init.callee.name)) {
              own.add(id.name);
            }
          }
        }
      },
      CallExpression({callee, arguments: [key]}) {
        if (
          callee.type === 'MemberExpression' &&
          own.has(callee.object.name) &&
          /^(add|set)$/.test(callee.property.name) &&
          (key?.name ?? key?.property?.name) === 'serverUrl'
        ) {
          context.report({
            node: callee,
            message: 'Use perServer or createServerStore: they forget it with the session.',
          });
        }
      },
    };
  },
};

export default {meta: {name: 'memory'}, rules: {'ends-with-session': endsWithSession}};
