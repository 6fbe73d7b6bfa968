/** Props whose text the user sees or hears. */
const TEXT_PROPS = /^(accessibility(Hint|Label)|aria-label|description|label|placeholder|subtitle|text|title)$/;

/**
 * Two letters in a row count as words, in any script, so "12", "•" or a lone "x" pass while "OK"
 * is reported.
 */
const LETTERS = /\p{L}{2}/u;

const MESSAGE =
  "Use formatMessage({id: ..., defaultMessage: ...}), or nobody can translate this. A name that stays as it is stands in braces: {'ZIP'}.";

const haveAnId = {
  create(context) {
    const check = (node) => LETTERS.test(node.value) && context.report({node, message: MESSAGE});
    return {
      JSXText: check,
      JSXAttribute({name, value}) {
        // A value in braces is an expression container and not a Literal, so label={'ZIP'} passes
        // and label='ZIP' is reported.
        if (value?.type === 'Literal' && TEXT_PROPS.test(name.name)) {
          check(value);
        }
      },
    };
  },
};

export default {meta: {name: 'texts'}, rules: {'have-an-id': haveAnId}};
