package com.utils;

import android.content.res.AssetManager;
import com.wreckhaven.shell.Failure;
import java.io.IOException;
import java.nio.ByteBuffer;
import java.nio.channels.FileChannel;
import java.nio.file.Files;
import java.nio.file.Path;
import java.nio.file.StandardCopyOption;
import java.nio.file.StandardOpenOption;

/** Keeps what the game stores: each name is a file in the player's folder. */
public final class FileHelper {
    private static final FileHelper INSTANCE = new FileHelper();
    private static volatile Path folder;
    private static Path cache;

    private final AssetManager assets = new AssetManager();

    /** Once, before the game starts. */
    public static void useFolder(Path path) {
        folder = path;
        cache = path.resolve("cache");
        try {
            Files.createDirectories(cache);
        } catch (IOException problem) {
            throw new Failure("The folder for the saved game, " + folder + ", cannot be made.");
        }
        if (!Files.isWritable(folder)) {
            throw new Failure("The folder for the saved game, " + folder + ", cannot be written to.");
        }
    }

    /** Null until it is chosen. */
    static Path getFolder() {
        return folder;
    }

    public static FileHelper getInstance() {
        return INSTANCE;
    }

    /** Null when there is nothing under this name. */
    public byte[] readPersistentData(String name) {
        try {
            return Files.readAllBytes(folder.resolve(name));
        } catch (IOException missing) {
            return null;
        }
    }

    public boolean writePersistentData(String name, byte[] data) {
        return replaceFile(folder.resolve(name), data);
    }

    /** Replaces the file whole: a crash or a full disk leaves the old one as it was. */
    static boolean replaceFile(Path target, byte[] data) {
        Path fresh = Path.of(target + ".new");
        try {
            try (FileChannel file = FileChannel.open(fresh, StandardOpenOption.CREATE,
                    StandardOpenOption.TRUNCATE_EXISTING, StandardOpenOption.WRITE)) {
                ByteBuffer rest = ByteBuffer.wrap(data);
                while (rest.hasRemaining()) {
                    file.write(rest);
                }
                file.force(true);
            }
            Files.move(fresh, target, StandardCopyOption.ATOMIC_MOVE);
            return true;
        } catch (IOException problem) {
            System.err.println("Saving failed: " + problem);
            fresh.toFile().delete(); // what fitted of it only takes space
            return false;
        }
    }

    public void erasePersistentData(String name) {
        try {
            Files.deleteIfExists(folder.resolve(name));
        } catch (IOException problem) {
            System.err.println("Erasing failed: " + problem);
        }
    }

    /** The game appends a file's name to this text. */
    public String getCacheDir() {
        return cache + "/";
    }

    public AssetManager getAssets() {
        return assets;
    }

    private FileHelper() {}
}
