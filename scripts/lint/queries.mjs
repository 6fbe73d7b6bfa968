const CHANGES = /^(batchRecords|destroy\w*|emptyTables|handle[A-Z]\w*|prepare[A-Z]\w*|run|update|write)$/;

/** Queries may only read, so that nobody has to look among them for what changes the database. */
const onlyRead = {
  create(context) {
    return {
      CallExpression(node) {
        const {callee} = node;
        const name = callee.type === 'MemberExpression' ? callee.property.name : callee.name;
        if (CHANGES.test(name ?? '')) {
          context.report({node, message: 'Queries only read: what prepares or writes stands in actions/local.'});
        }
      },
    };
  },
};

export default {meta: {name: 'queries'}, rules: {'only-read': onlyRead}};
