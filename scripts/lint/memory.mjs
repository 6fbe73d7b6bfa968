/**
 * A module must not keep a map or set with keys that are a server's URL or an id. It would remember a server whose
 * session has ended, perhaps with another user's data, and two servers can have things with the same id.
 */
const endsWithSession = {
  create(context) {
    const lasting = new Set();
    return {
      Program({body}) {
        for (const statement of body) {
          const {declarations = [], specifiers = []} = statement.declaration ?? statement;
          for (const {id, init} of declarations) {
            if (isMapOrSet(init)) {
              lasting.add(id.name);
            }
          }
          if (statement.type === 'ImportDeclaration') {
            specifiers.forEach(({local}) => lasting.add(local.name));
          }
        }
      },
      CallExpression({callee, arguments: [key]}) {
        if (
          callee.type === 'MemberExpression' &&
          lasting.has(callee.object.name) &&
          /^(add|set)$/.test(callee.property.name) &&
          /(^|[a-z])(id|url)$/i.test(key?.name ?? key?.property?.name)
        ) {
          context.report({
            node: callee,
            message: 'Use perServer or createServerStore: they keep servers apart, and forget them with their session.',
          });
        }
      },
    };
  },
};

function isMapOrSet(init) {
  return init?.type === 'NewExpression' && /^(Map|Set)$/.test(init.callee.name);
}

export default {meta: {name: 'memory'}, rules: {'ends-with-session': endsWithSession}};
