package com.utils;

import com.wreckhaven.shell.Failure;
import java.io.IOException;
import java.nio.file.Files;
import java.nio.file.StandardOpenOption;
import java.util.ArrayList;
import java.util.List;
import java.util.Map;
import java.util.concurrent.ConcurrentHashMap;
import java.util.concurrent.Delayed;
import java.util.concurrent.ExecutionException;
import java.util.concurrent.ScheduledThreadPoolExecutor;
import java.util.concurrent.TimeUnit;
import java.util.concurrent.TimeoutException;

/**
 * The world around the pretended phone, which all its services share: settings that a run can change at any time, the
 * thread on which the services answer, and a journal of what they were asked to do. Unless a setting says "host",
 * nothing depends on the computer.
 */
public final class Phone {
    public static final String HELP = """
            The phone's surroundings are options, too. The first value holds in a window, the one with * without:

              --network host|on*|off       whether the phone is online
              --country host|US*|DE...     where it is (unknown: it cannot tell)
              --browser on|off*            whether links open in the desktop's browser
              --player local*|NAME|none    who is signed in to the games service
              --cloud DIR                  the games service's storage, a folder for each player (DATA/cloud)
              --ads watch*|close|none      advertisements are watched to the end, closed early, or there are none
              --ad-seconds 2*              how long one takes
              --web ADDRESS                a server on this computer that answers for our own; else downloads fail
              --answers thread*|inside|held  services answer from their thread, from inside the call, or not yet

            What the services were asked to do is in DATA/services.log.

            """;

    enum Setting {
        NETWORK("on", "host|on|off"),
        COUNTRY("US", "host|unknown|[A-Z]{2}"),
        BROWSER("off", "on|off"),
        PLAYER("local", "\\w+"),
        CLOUD("cloud", ".+"),
        ADS("watch", "watch|close|none"),
        AD_SECONDS("2", "\\d{1,3}(\\.\\d+)?"),
        WEB("", "(http://.+)?"),
        ANSWERS("thread", "thread|inside|held");

        private final String standard;
        private final String pattern;

        Setting(String standard, String pattern) {
            this.standard = standard;
            this.pattern = pattern;
        }

        String get() {
            return VALUES.getOrDefault(this, standard);
        }

        boolean is(String value) {
            return get().equals(value);
        }
    }

    private static final String JOURNAL = "services.log";
    private static final long LONGEST_WAIT = 5; // seconds

    private static final Map<Setting, String> VALUES = new ConcurrentHashMap<>();
    private static final List<Runnable> HELD = new ArrayList<>();
    private static final ScheduledThreadPoolExecutor SERVICES = new ScheduledThreadPoolExecutor(1, Phone::newThread);

    public static boolean hasSetting(String name) {
        return findSetting(name) != null;
    }

    /** Changes a setting by the name of its option, like "network". */
    public static void set(String name, String value) {
        Setting setting = findSetting(name);
        if (setting == null || !value.matches(setting.pattern)) {
            throw new Failure("The phone's " + name + " cannot be \"" + value + "\"; --help shows what can.");
        }
        VALUES.put(setting, value);
        if (setting == Setting.PLAYER) {
            GPlayService.getInstance().announcePlayer();
        } else if (setting == Setting.ANSWERS && !setting.is("held")) {
            releaseAnswers();
        }
    }

    /** For a person at the desktop: what no option has set is as the computer has it. */
    public static void followHost() {
        VALUES.putIfAbsent(Setting.NETWORK, "host");
        VALUES.putIfAbsent(Setting.COUNTRY, "host");
        VALUES.putIfAbsent(Setting.BROWSER, "on");
    }

    /** A new run: every setting is as it was at first. */
    public static void reset() {
        releaseAnswers();
        settle();
        VALUES.clear();
    }

    /** Waits, but not for ever, until the services have done what is due, and what that leads to. */
    public static void settle() {
        try {
            boolean busy;
            do {
                busy = SERVICES.submit(Phone::isWorkDue).get(LONGEST_WAIT, TimeUnit.SECONDS);
            } while (busy);
        } catch (InterruptedException | ExecutionException | TimeoutException problem) {
            System.err.println("The services do not come to an end: " + problem);
        }
    }

    /** Has a service's work done, with its callback, in the order of the calls. */
    static void answer(Runnable work) {
        synchronized (HELD) {
            if (Setting.ANSWERS.is("held")) {
                HELD.add(work);
                return;
            }
        }
        if (Setting.ANSWERS.is("inside")) {
            work.run();
        } else {
            SERVICES.execute(work);
        }
    }

    static void after(double seconds, Runnable work) {
        SERVICES.schedule(work, (long) (seconds * 1000), TimeUnit.MILLISECONDS);
    }

    /** A thread that doesn't keep the game from ending. */
    static Thread newThread(Runnable work) {
        Thread thread = new Thread(work, "services");
        thread.setDaemon(true);
        return thread;
    }

    /** Each run has a journal of its own. */
    public static void clearJournal() {
        FileHelper.getInstance().erasePersistentData(JOURNAL);
    }

    /** One line of the journal. Mere questions, which may come in every frame, get none. */
    static synchronized void note(String call, Object... arguments) {
        if (FileHelper.getFolder() == null) {
            return;
        }
        StringBuilder line = new StringBuilder(call);
        for (Object argument : arguments) {
            line.append(' ').append(argument);
        }
        try {
            Files.writeString(FileHelper.getFolder().resolve(JOURNAL), line.append('\n'), StandardOpenOption.CREATE,
                    StandardOpenOption.APPEND);
        } catch (IOException problem) {
            // A full disk is reported by the saves, which matter.
        }
    }

    private static Setting findSetting(String name) {
        for (Setting setting : Setting.values()) {
            if (setting.name().replace('_', '-').equalsIgnoreCase(name)) {
                return setting;
            }
        }
        return null;
    }

    private static boolean isWorkDue() {
        return SERVICES.getQueue().peek() instanceof Delayed next && next.getDelay(TimeUnit.NANOSECONDS) <= 0;
    }

    private static void releaseAnswers() {
        synchronized (HELD) {
            HELD.forEach(SERVICES::execute);
            HELD.clear();
        }
    }

    private Phone() {}
}
