package com.wreckhaven.shell;

/** Why the game cannot run, as a sentence for whoever started it. */
public final class Failure extends RuntimeException {
    private static final long serialVersionUID = 1;

    public Failure(String sentence) {
        super(sentence);
    }
}
