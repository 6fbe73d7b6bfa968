/**
 * Finds prepared changes that nobody writes. They look stored, but are stored only if the same row is written later.
 */
const isTaken = {
  create(context) {
    return {
      ExpressionStatement({expression}) {
        const call = expression.type === 'AwaitExpression' ? expression.argument : expression;
        if (call.type === 'CallExpression' && call.arguments.some(onlyPrepares)) {
          context.report({node: call, message: 'Nobody takes what this prepares: hand it to storeChanges.'});
        }
      },
    };
  },
};

function onlyPrepares({type, properties}) {
  return (
    type === 'ObjectExpression' &&
    properties.some(({key, value}) => key?.name === 'prepareRecordsOnly' && value.value === true)
  );
}

export default {meta: {name: 'prepared'}, rules: {'is-taken': isTaken}};
