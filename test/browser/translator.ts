/**
 * Does to a page, from its start on, what a browser does that translates it: each text is replaced after a while by one
 * in two elements of the browser's own. The words stay as they are, so that a journey finds them.
 */
export const TRANSLATOR = `
  const UNTRANSLATED = '[translate=no], [contenteditable], font, head, script, style, textarea';
  function translate(text) {
    if (text.isConnected && text.data.trim() && !text.parentElement.closest(UNTRANSLATED)) {
      const [outer, inner] = [document.createElement('font'), document.createElement('font')];
      inner.append(text.data);
      outer.append(inner);
      text.replaceWith(outer);
    }
  }
  function translateLater(node) {
    const texts = document.createNodeIterator(node, NodeFilter.SHOW_TEXT);
    for (let text = texts.nextNode(); text; text = texts.nextNode()) {
      setTimeout(translate, 100 + 400 * Math.random(), text);
    }
  }
  new MutationObserver((changes) =>
    changes.flatMap(({target, addedNodes}) => (target instanceof Text ? target : [...addedNodes])).forEach(translateLater),
  ).observe(document, {characterData: true, childList: true, subtree: true});
`;
