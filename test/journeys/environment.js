const {TestEnvironment} = require('jest-environment-node');

/** Lets the kit look at the pages of a failed journey before it closes them. */
module.exports = class extends TestEnvironment {
  async handleTestEvent({name, test, error}) {
    if (name === 'test_fn_failure') {
      await this.global.tellWhatWasShown?.(test.name, error);
    }
  }
};
