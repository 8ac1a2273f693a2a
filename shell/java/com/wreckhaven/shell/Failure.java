package com.wreckhaven.shell;

/** Why the game cannot run, as a sentence for whoever started it. */
public final class Failure extends RuntimeException {
    private static final long serialVersionUID = 1;

    public Failure(String sentence) {
        super(sentence);
    }

    /** With the reason that a library gave, which may or may not end with a full stop. */
    Failure(String what, String reason) {
        super(what + ": " + reason.replaceFirst("\\.$", "") + ".");
    }
}
